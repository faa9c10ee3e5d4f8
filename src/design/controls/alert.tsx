import { ScrollView, StyleSheet, View } from 'react-native';
import { accountSignal } from '@/core/account';
import { createStore, until } from '@/core/store';
import { writing } from '@/platform/keys/writing';
import { TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { useCopy } from '../copy';
import type { Pair } from '../sentence';
import { Text } from '../Text';
import { useZuiTheme, zuiStatus } from '../theme';
import { Cover } from './Cover';

export interface AlertButton {
  text: string;
  onPress?: () => unknown;
  /** A cancel button also answers the back action and a tap beside the dialog. */
  style?: 'default' | 'cancel' | 'destructive';
}

interface Question {
  number: number;
  title: string | Pair;
  message?: string | Pair;
  buttons?: AlertButton[];
  isLasting: boolean;
}

const waiting = createStore<readonly Question[]>([]);
let asked = 0;

/**
 * Asks or tells something in a dialog above everything. Texts are in the reader's language already; pairs are for when
 * an account has just come in, whose language is still to be read.
 */
export function alert(
  title: string | Pair,
  message?: string | Pair,
  buttons?: AlertButton[],
  isLasting = false,
): void {
  asked += 1;
  const question = { number: asked, title, message, buttons, isLasting };
  waiting.set((held) => [...held, question]);
  // It may hold words that neither the next account nor the finder of a phone is to read. What lasts tells why that one ended.
  accountSignal().addEventListener('abort', () => (buttons || !isLasting) && refuse(question));
}

function answer(question: Question, button?: AlertButton): void {
  waiting.set((held) => held.filter((each) => each !== question));
  button?.onPress?.();
}

/** These may come long after what led to them, over something else that their reader is writing by then. */
const canWait = ({ buttons, isLasting }: Question) => isLasting || !buttons;

const wayOut = ({ buttons }: Question) => buttons?.find(({ style }) => style === 'cancel');

function refuse(question: Question): void {
  if (waiting.get().includes(question)) answer(question, wayOut(question));
}

/** For a phone's window that closes over a question. The code runs on, and would ask it again days later. */
export function refuseQuestions(): void {
  for (const question of waiting.get()) if (!question.isLasting && wayOut(question)) refuse(question);
}

/** Ends once nothing is asked or told: what then covers the whole app would lie over the dialog. */
export const untilAnswered = (): Promise<void> => until(waiting, ({ length }) => length === 0);

export interface Choice<Answer> extends Omit<AlertButton, 'onPress'> {
  answer: Answer;
}

/** Asks a question with any number of buttons, and gives the answer of the one that was pressed. */
export const choose = <const Answer,>(
  title: string,
  message: string | undefined,
  choices: readonly Choice<Answer>[],
  isLasting?: boolean,
): Promise<Answer> =>
  new Promise((resolve) => {
    const buttons = choices.map(({ answer, ...button }) => ({ ...button, onPress: () => resolve(answer) }));
    alert(title, message, buttons, isLasting);
  });

export interface Confirmation {
  title: string;
  message?: string;
  /** The text of the button that agrees. */
  yes: string;
  /** "Cancel" unless it is given. */
  no?: string;
  destructive?: boolean;
  /** For what nobody else would bring up again: a phone's next window asks it, where the one before closed over it. */
  isLasting?: boolean;
}

/** Asks before doing something. Going back and a tap beside the dialog say no. */
export const ask = ({
  title,
  message,
  yes,
  no = 'Cancel',
  destructive,
  isLasting,
}: Confirmation): Promise<boolean> =>
  choose(
    title,
    message,
    [
      { text: no, style: 'cancel', answer: false },
      { text: yes, style: destructive ? 'destructive' : 'default', answer: true },
    ],
    isLasting,
  );

/** Draws the dialogs of `alert`, one after another; stands once in the root layout. */
export function AlertHost() {
  const questions = waiting.use();
  const isWriting = writing.use();
  // What somebody has just tapped for, behind one that can wait, must not seem dead.
  const question: Question | undefined = isWriting && questions.every(canWait) ? undefined : questions[0];
  return (
    // It may come by itself, under a finger. Or the button that led here bears the same words as an answer.
    <TapSubject value={`question ${question?.number}`}>
      {question && <Dialog question={question} />}
    </TapSubject>
  );
}

function Dialog({ question }: { question: Question }) {
  const theme = useZuiTheme();
  const { copy, pick } = useCopy();
  const [title, message] = [question.title, question.message].map((text) =>
    typeof text === 'object' ? pick(text) : text,
  );

  const buttons: AlertButton[] = question.buttons?.length
    ? question.buttons
    : [{ text: copy('OK', 'تمام'), style: 'cancel' }];
  /** Only what destroys is red, which the accent of some looks is as well. */
  const paint = ({ style }: AlertButton) => {
    if (style === 'cancel') return { fill: 'transparent', ink: theme.token('fg') };
    if (style === 'destructive') return { fill: zuiStatus.danger.fill, ink: '#FFFFFF' };
    return { fill: theme.token('fg'), ink: theme.token('bg2') };
  };
  const cancel = buttons.find((button) => button.style === 'cancel');
  const leave = () => {
    if (cancel) answer(question, cancel);
  };
  const stacked = buttons.length > 2;
  const shown = stacked && cancel ? [...buttons.filter((button) => button !== cancel), cancel] : buttons;

  return (
    <Cover
      form="card"
      role="alertdialog"
      label={title}
      beside
      dim={0.5}
      margin={24}
      onClose={leave}
      style={[styles.card, { backgroundColor: theme.token('bg2'), borderColor: theme.token('border') }]}
    >
      {/* In large letters on a small phone the words would push the answers off the screen. */}
      <ScrollView contentContainerStyle={styles.words}>
        <Text role="heading" size={17} weight="semibold" tone="fg">
          {title}
        </Text>
        {!!message && (
          <Text size={15} tone="quiet">
            {message}
          </Text>
        )}
      </ScrollView>
      <View style={[styles.buttons, stacked && styles.stacked]}>
        {shown.map((button) => (
          <Tap
            key={button.text}
            role="button"
            onPress={() => answer(question, button)}
            style={[styles.button, { backgroundColor: paint(button).fill }]}
            pressedStyle={styles.pressed}
          >
            <Text size={15} weight="semibold" style={[styles.answer, { color: paint(button).ink }]}>
              {button.text}
            </Text>
          </Tap>
        ))}
      </View>
    </Cover>
  );
}

const styles = StyleSheet.create({
  card: {
    width: '100%',
    maxWidth: 360,
    gap: 10,
    paddingTop: 22,
    paddingHorizontal: 22,
    paddingBottom: 18,
    borderRadius: 22,
    borderWidth: 1,
  },
  words: { gap: 10 },
  buttons: { marginTop: 6, flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end', gap: 8 },
  /** Three answers or more: as wide as the card, and the way out last. */
  stacked: { flexDirection: 'column', flexWrap: 'nowrap' },
  button: {
    maxWidth: '100%',
    minHeight: 44,
    paddingHorizontal: 16,
    paddingVertical: 8,
    justifyContent: 'center',
    borderRadius: 22,
  },
  answer: { textAlign: 'center' },
  pressed: { opacity: 0.6 },
});
