/*
 * Draws the lounge's terminal from the state that `lounge` holds: the printed entries on top and
 * one input row below. `loginStep` decides which row it is. While it is set, the login row asks
 * for a name or a password; otherwise the command row stands there. The typed text lives in the
 * lounge and not in the rows, so `runCommand` is handed no text and finds the line in the state.
 */
import { useRef } from 'react';
import { ScrollView, StyleSheet, type TextInputProps, View } from 'react-native';
import type { Lounge } from '../loungeStore';
import { green, Key, Mono, MonoInput, WHITE } from '../terminal';
import { runCommand } from './commands';
import { cancelPrompt } from './sudo';
import { promptOf } from './texts';

/** The console, and under it the command row or the login prompt. */
export function TerminalView({ lounge, boot }: { lounge: Lounge; boot: string }) {
  const { loggedIn, entries, loginStep } = lounge.useState();
  const list = useRef<ScrollView>(null);
  // Runs on a new layout as well as on new content: a keyboard that opens can shrink the list
  // without adding an entry, and the last line would slip out of sight.
  const toEnd = () => list.current?.scrollToEnd({ animated: true });
  return (
    <>
      <ScrollView
        ref={list}
        role="log"
        contentContainerStyle={styles.console}
        keyboardShouldPersistTaps="handled"
        onContentSizeChange={toEnd}
        onLayout={toEnd}
      >
        <Mono size={13} color={green(0.75)} style={styles.entry}>
          {boot}
        </Mono>
        <Mono size={13} style={styles.entry}>
          {loggedIn ? 'Session active. Type feed to return.' : 'Ready. Type help for commands.'}
        </Mono>
        {entries.map((entry, place) => (
          <Mono key={place} selectable size={13} color={WHITE} style={styles.entry}>
            {entry}
          </Mono>
        ))}
      </ScrollView>
      {loginStep ? <LoginRow lounge={lounge} /> : <CommandRow lounge={lounge} />}
    </>
  );
}

/** The keyboard stays up from line to line: the phone reads `submitBehavior`, the browser `blurOnSubmit`. */
const LINE: TextInputProps = {
  autoFocus: true,
  autoCapitalize: 'none',
  autoCorrect: false,
  submitBehavior: 'submit',
  blurOnSubmit: false,
};

function CommandRow({ lounge }: { lounge: Lounge }) {
  const state = lounge.useState();
  const { busy } = lounge.useStep();
  // The label of the field that a `sudo` prompt is asking for, undefined when no prompt is open.
  // For `sudo key` at step 1 it is "answer", so the row shows "answer>" instead of the shell
  // prompt and gains a cancel key.
  const asked = state.fieldPrompt?.fields[state.fieldPrompt.step].label;
  return (
    <View style={styles.row}>
      <Mono numberOfLines={1} style={styles.prompt}>
        {asked ? `${asked}>` : promptOf(state)}
      </Mono>
      <MonoInput
        {...LINE}
        aria-label={asked ?? 'Command'}
        placeholder={asked ?? 'Command'}
        returnKeyType="go"
        editable={!busy}
        value={state.command}
        onChangeText={lounge.typeCommand}
        onSubmitEditing={() => runCommand(lounge)}
      />
      {asked && <Key text="^C" label="Cancel" onPress={() => cancelPrompt(lounge)} />}
    </View>
  );
}

function LoginRow({ lounge }: { lounge: Lounge }) {
  const { loginStep, loginName, password } = lounge.useState();
  const { busy } = lounge.useStep();
  const secret = loginStep === 'password';
  // Leaves a ^C in the console as the trace of the broken-off login. Its key is disabled while a
  // step is busy, so a login under way can't be cancelled from here.
  const cancel = () => {
    lounge.closeLogin();
    lounge.append('^C');
  };
  // The input is keyed by `loginStep`: when the name gives way to the password a new field is
  // mounted, which takes the focus through `autoFocus` and keeps nothing of the old one.
  return (
    <View style={styles.row}>
      <Mono>{secret ? 'Password:' : 'zemb login:'}</Mono>
      <MonoInput
        key={loginStep}
        {...LINE}
        aria-label={secret ? 'Password' : 'Username'}
        secureTextEntry={secret}
        returnKeyType={secret ? 'go' : 'next'}
        editable={!busy}
        value={secret ? password : loginName}
        onChangeText={(text) => lounge.set(secret ? { password: text } : { loginName: text })}
        onSubmitEditing={secret ? lounge.login : lounge.submitName}
      />
      <Key text="^C" label="Cancel login" disabled={busy} onPress={cancel} />
    </View>
  );
}

const styles = StyleSheet.create({
  console: { paddingVertical: 12, gap: 8 },
  entry: { lineHeight: 19 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  prompt: { flexShrink: 1 },
});
