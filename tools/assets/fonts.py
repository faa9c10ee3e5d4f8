"""Builds the app's font files from free faces.

Each file carries Latin and Arabic, and all share one line box, so a reader who changes the font
sees the same layout. Needs fontTools and brotli: apt-get install python3-fonttools python3-brotli.
Run it from the project's folder: /usr/bin/python3 tools/assets/fonts.py
"""

import io
import json
from copy import copy
from pathlib import Path

from fontTools.merge import Merger
from fontTools.subset import Options, Subsetter
from fontTools.ttLib import TTFont
from fontTools.ttLib.scaleUpem import scale_upem

FACES = Path("node_modules/@expo-google-fonts")
EMOJI = Path("node_modules/twemoji-colr-font/twemoji.woff2")
OUT = Path("assets/fonts")

ASCENT, DESCENT = 1085, -415  # thousandths of the type size

LATIN = [
    *range(0x20, 0x250), *range(0x2B0, 0x370), *range(0x1E00, 0x1F00), *range(0x2000, 0x2070),
    *range(0x2070, 0x20D0), *range(0x2100, 0x2300), *range(0x25A0, 0x2600), 0xFB01, 0xFB02, 0xFFFD,
]
ARABIC = [
    *range(0x600, 0x700), *range(0x750, 0x780), *range(0x8A0, 0x900), 0x200C, 0x200D, 0x200E, 0x200F,
    0x25CC, 0xFD3E, 0xFD3F, 0xFDF2, 0xFDFA, 0xFDFB, 0xFDFC, 0xFDFD,
]

PLEX, READEX = "ibm-plex-sans-arabic", "readex-pro"
SANS, SERIF, NASKH = "source-sans-3", "source-serif-4", "noto-naskh-arabic"

# file: (Latin face, Arabic face); one face alone where it draws both scripts.
FILES = {
    "noto-naskh-arabic.ttf": [(SANS, "400Regular"), (NASKH, "400Regular")],
    "source-sans-pro-400.ttf": [(SANS, "400Regular")],
    "source-sans-pro-600.ttf": [(SANS, "600SemiBold")],
    "source-sans-pro-700.ttf": [(SANS, "700Bold")],
    "HT_Moshreq_Pro_Regular.ttf": [(PLEX, "400Regular")],
    "HT_Moshreq_Pro_SemiBold.ttf": [(PLEX, "600SemiBold")],
    "HT_Moshreq_Pro_Bold.ttf": [(PLEX, "700Bold")],
    "thmanyahsans-Regular.otf": [(READEX, "400Regular")],
    "thmanyahsans-Medium.otf": [(READEX, "500Medium")],
    "thmanyahsans-Bold.otf": [(READEX, "700Bold")],
    "thmanyahseriftext-Regular.otf": [(SERIF, "400Regular"), (NASKH, "400Regular")],
    "thmanyahseriftext-Medium.otf": [(SERIF, "500Medium"), (NASKH, "500Medium")],
    "thmanyahseriftext-Bold.otf": [(SERIF, "700Bold"), (NASKH, "700Bold")],
    "thmanyahserifdisplay-Bold.otf": [(SERIF, "800ExtraBold"), (NASKH, "700Bold")],
}

# Most texts hold no other emoji than these, so that browsers seldom need the whole emoji font.
COMMON_EMOJI = [
    0x200D, 0xFE0F, *range(0x1F3FB, 0x1F400),  # what joins and tints the others
    *range(0x1F600, 0x1F645), *range(0x1F910, 0x1F918), *range(0x1F920, 0x1F926), *range(0x1F927, 0x1F930),
    *range(0x1F970, 0x1F97B), *range(0x1FAE0, 0x1FAE9), *range(0x1F493, 0x1F4A0),
    *map(ord, "☹☺🙈🙊🧐💀👻🤖👀👑💋❣❤🧡🖤🤍🤎🩷🩵🩹💨💫🌫💥💦💤💯👍👎👏🙏🙌👌✌💪👋🤲🤞🤝🫶👉👈👇👆☝"),
    *map(ord, "☀☁🌧❄⚡🔥💧🌊🌈🌙🌚🌝⭐🌟✨🌍🌹🌸🌷🌻🌿🍀🌴🐶🐱🐑🐪🦋🐔🍎🍉🍓🍔🍕🍟🍦🍫🍿🎂🍰☕🍵🍽"),
    *map(ord, "⚽🏆🥇🎯🎮🎲🎨🎬🎤🎧🎵🎶🎉🎊🎈🎁📌📍📷📸🎥📱💻⏰⏳💡📚📖✉📩🔔🔒💰💎🚗✈🚀🏠"),
    *map(ord, "✅❌❗❓‼⚠🚫✔➕➡⬅⬆⬇🔴🟡🟢🔵⚫⚪♥♦♠♣"),
]


def subset(face, weight, characters):
    font = TTFont(next((FACES / face / weight).glob("*.ttf")))
    options = Options(hinting=False, glyph_names=False, notdef_outline=True)
    options.layout_features += ["tnum", "pnum", "lnum"]
    options.drop_tables += ["DSIG", "STAT", "MATH", "BASE", "meta"]
    worker = Subsetter(options)
    worker.populate(unicodes=characters)
    worker.subset(font)
    if font["head"].unitsPerEm != 1000:
        scale_upem(font, 1000)
    return font


def merged(latin, arabic):
    parts = []
    for font in (latin, arabic):
        file = io.BytesIO()
        font.save(file)
        file.seek(0)
        parts.append(file)
    return Merger().merge(parts)


def build(sources):
    if len(sources) == 1:
        return subset(*sources[0], LATIN + ARABIC)
    (latin, arabic) = sources
    return merged(subset(*latin, LATIN), subset(*arabic, ARABIC))


def one_line_box(font):
    line, style = font["hhea"], font["OS/2"]
    line.ascent, line.descent, line.lineGap = ASCENT, DESCENT, 0
    style.sTypoAscender, style.sTypoDescender, style.sTypoLineGap = ASCENT, DESCENT, 0
    style.usWinAscent, style.usWinDescent = ASCENT, -DESCENT


def rename(font, name):
    """The licences keep the original names for unchanged faces."""
    title = "Zemb " + name.rsplit(".", 1)[0].replace("_", " ")
    for record in list(font["name"].names):
        if record.nameID in (1, 3, 4, 6, 16, 17, 18, 21, 22, 25):
            font["name"].removeNames(nameID=record.nameID)
    for name_id, text in ((1, title), (3, title), (4, title), (6, title.replace(" ", "-"))):
        font["name"].setName(text, name_id, 3, 1, 0x409)


def emoji():
    """Browsers hide the mark for coloured pictures from the font, so joined emoji must also be found without it."""
    font = TTFont(EMOJI)
    mark = font.getBestCmap()[0xFE0F]
    for lookup in font["GSUB"].table.LookupList.Lookup:
        for table in lookup.SubTable:
            for joined in table.ligatures.values():
                for each in [each for each in joined if mark in each.Component]:
                    unmarked = copy(each)
                    unmarked.Component = [glyph for glyph in each.Component if glyph != mark]
                    if unmarked.Component:
                        joined.append(unmarked)
                joined.sort(key=lambda each: -len(each.Component))
    return font


def common_emoji():
    """A character stays out if it starts a joined emoji with others: no browser then has to join across files."""
    font = emoji()
    characters = font.getBestCmap()
    glyphs = {characters[code] for code in COMMON_EMOJI if code in characters}
    for lookup in font["GSUB"].table.LookupList.Lookup:
        for table in lookup.SubTable:
            for first, joined in table.ligatures.items():
                if any(not glyphs.issuperset(each.Component) for each in joined):
                    glyphs.discard(first)
    kept = sorted(code for code, glyph in characters.items() if glyph in glyphs)
    worker = Subsetter(Options(hinting=False, glyph_names=False, notdef_outline=True))
    worker.populate(unicodes=kept)
    worker.subset(font)
    font.flavor = "woff2"
    font.save(OUT / "web/common-emoji.woff2")
    (OUT / "web/common-emoji.json").write_text(json.dumps(", ".join(f"U+{code:X}" for code in kept)) + "\n")


def save(font, name):
    """The phone reads plain files; the browser gets half the bytes."""
    font.flavor = None
    font.save(OUT / name)
    browser = (OUT / "web" / name).with_suffix(".woff2")
    font.flavor = "woff2"
    font.save(browser)
    print(f"{(OUT / name).stat().st_size // 1024:5} kB {browser.stat().st_size // 1024:5} kB  {name}")


(OUT / "web").mkdir(parents=True, exist_ok=True)
for name, sources in FILES.items():
    font = build(sources)
    one_line_box(font)
    rename(font, name)
    save(font, name)

save(emoji(), "fluent-emoji.ttf")
common_emoji()
