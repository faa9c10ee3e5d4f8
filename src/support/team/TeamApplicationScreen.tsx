/*
 * Takes a member through joining the team on one page: answering the questions, waiting, and
 * swearing the oath. The server's state picks the stage, and the answers being written are stored
 * separately for each account. Sending, withdrawing and swearing are requests to the same address;
 * all go through send and tell, and so share one busy flag and one error.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet } from 'react-native';
import { type RequestOptions, request } from '@/core/api';
import { useRemote } from '@/core/data/remote';
import { storedPer } from '@/core/data/storedValue';
import { useTries } from '@/core/outgoing/tries';
import { useSession } from '@/core/session';
import { Action } from '@/design/controls/Action';
import { Icon } from '@/design/controls/Icon';
import { Notice } from '@/design/controls/Notice';
import { ZuiListRow } from '@/design/controls/Row';
import { useCopy } from '@/design/copy';
import type { Pair } from '@/design/sentence';
import { Text } from '@/design/Text';
import { SettingsCard } from '@/settings/form/rows';
import { FormPage } from '../FormPage';
import { useTelling } from '../useTelling';
import {
  BLANK_FORM,
  closedText,
  formProblem,
  formToSend,
  type Oath,
  type SentOath,
  TEAM_APPLICATIONS,
  TEAM_ROLES,
  type TeamApplicationForm,
  type TeamApplicationState,
} from './application';
import { Questions } from './Questions';

/** The answers of each account, which outlive the page: they are long to write. */
const answersOf = storedPer<TeamApplicationForm>((userId) => `zemb.team-application.${userId}`, {
  fallback: BLANK_FORM,
  // Laying the stored answers over the blank form fills in whatever the stored text lacks: if it
  // holds only hours, every other field starts blank. The merge is shallow, so a stored list
  // replaces the blank one whole.
  parse: (text) => ({ ...BLANK_FORM, ...JSON.parse(text) }),
});

/**
 * The cast lets any string look into the table. A role that isn't in it gives undefined and falls
 * back to its own id for both languages: "x" becomes ["x", "x"].
 */
const teamOf = (role: string): Pair => TEAM_ROLES[role as keyof typeof TEAM_ROLES]?.title ?? [role, role];

/** Applying to the volunteer team, waiting for the answer, and swearing the oath. */
export function TeamApplicationScreen() {
  const { copy, pick } = useCopy();
  const state = useRemote<TeamApplicationState>(TEAM_APPLICATIONS);
  const { busy, error, setError, tell } = useTelling(state);
  const tries = useTries();
  // The account in the session picks the stored answers, so another account gets a form of its
  // own.
  const answers = answersOf(useSession().userId ?? '');
  const form = answers.use();

  // Returns a function rather than starting the request, because tell runs the work itself. The
  // headers from tries come last and so replace any in the options.
  const send = (options: RequestOptions) => () =>
    tries.run((headers) => request(TEAM_APPLICATIONS, { ...options, headers }));

  function submit() {
    // Checked before tell, so an incomplete form causes no request, and the problem appears where
    // a failed request would show. Sending doesn't clear the stored answers; a later application
    // starts from them.
    const problem = formProblem(form);
    if (problem) return setError(pick(problem));
    return tell(
      send({ method: 'POST', body: formToSend(form) }),
      copy("Couldn't send it.", 'ما قدرنا نرسله.'),
    );
  }
  const withdraw = () => tell(send({ method: 'DELETE' }), copy("Couldn't withdraw it.", 'ما قدرنا نسحبه.'));
  // The id ties the oath to the application it was shown for. satisfies makes the compiler check
  // the body against SentOath, so a misspelt action doesn't build.
  const acceptOath = (applicationId: string) =>
    tell(
      send({ method: 'POST', body: { action: 'acceptOath', applicationId } satisfies SentOath }),
      copy("Couldn't record the oath.", 'ما قدرنا نوثّق القسم.'),
    );

  // Shown in the stages that offer an action; the closed stage has none and leaves it out.
  const message = error && <Notice message={error} />;

  // FormPage calls this as a plain function once the state is there, not as a component, so it
  // must not use hooks; the oath's tick lives in OathCard for that reason. The order of the checks
  // matters, as the first match wins.
  function stage({ application, oath, canApply, reason }: TeamApplicationState) {
    // Comes first, so an accepted member sees the oath whatever canApply says. Once oathAcceptedAt
    // is set, the same application falls through to the stages below.
    if (application?.status === 'accepted' && oath && !application.oathAcceptedAt) {
      return (
        <OathCard oath={oath} message={message} busy={busy} onSwear={() => acceptOath(application.id)} />
      );
    }
    // Stands before the check of canApply, so a waiting application can still be seen and
    // withdrawn while no new ones are taken.
    if (application?.status === 'pending') {
      return (
        <SettingsCard title={copy('Your application', 'طلبك')}>
          <Text size={15} tone="fg">
            {copy("Thanks! We're reviewing your application for {team}.", 'شكراً! نراجع طلبك لـ{team}.', {
              team: teamOf(application.role),
            })}
          </Text>
          {message}
          <Action
            quiet
            label={copy('Withdraw application', 'اسحب الطلب')}
            disabled={busy}
            onPress={withdraw}
          />
        </SettingsCard>
      );
    }
    if (!canApply) {
      return (
        <SettingsCard>
          <Text size={15} tone="fg">
            {pick(closedText(reason))}
          </Text>
        </SettingsCard>
      );
    }
    // An accepted application gets here when there is no oath or it has been sworn; a withdrawn
    // one isn't mentioned, and any other status reads as not accepted. Each change is laid over
    // the answers handed to the update, not over the form of this render, which may be behind.
    return (
      <>
        {application && application.status !== 'withdrawn' && (
          <Text size={13} tone="quiet">
            {application.status === 'accepted'
              ? copy(
                  "Your last application was accepted. We'll be in touch.",
                  'طلبك السابق انقبل. بنتواصل معك.',
                )
              : copy(
                  "Your last application wasn't accepted. You're welcome to apply again.",
                  'طلبك السابق ما انقبل. تقدر تقدّم مرة ثانية.',
                )}
          </Text>
        )}
        <Questions form={form} change={(more) => void answers.update((held) => ({ ...held, ...more }))} />
        {message}
        <Action label={copy('Send application', 'أرسل الطلب')} disabled={busy} onPress={submit} />
      </>
    );
  }

  return (
    <FormPage
      title={copy('Join the Zemb team', 'انضم لفريق زمب')}
      introduction={copy(
        "Volunteer with the people building Zemb. This program is voluntary for now while we bootstrap Zemb and aren't liquid or profitable yet — every role starts at Grade 1.",
        'تطوّع مع الناس اللي يبنون زمب. البرنامج تطوعي حالياً بدون مقابل لأننا لسه نبني زمب بتمويل ذاتي وما وصلنا للربحية بعد — وكل دور يبدأ من الدرجة الأولى.',
      )}
      remote={state}
    >
      {stage}
    </FormPage>
  );
}

interface OathCardProps {
  oath: Oath;
  /**
   * The parent's notice, since the request and its error belong to the parent and not to this
   * card.
   */
  message: ReactNode;
  busy: boolean;
  onSwear(): void;
}

function OathCard({ oath, message, busy, onSwear }: OathCardProps) {
  const { ar, copy } = useCopy();
  // Neither stored nor sent: it only unlocks the button, and leaving the page forgets it.
  const [ticked, setTicked] = useState(false);
  return (
    <SettingsCard title={ar ? oath.titleAr : oath.titleEn}>
      <Text size={14} tone="quiet" style={styles.oath}>
        {ar ? oath.bodyAr : oath.bodyEn}
      </Text>
      <ZuiListRow
        label={copy(
          'I have read and solemnly swear to uphold this obligation.',
          'قرأت القسم وأقسم بالله على الالتزام بكل ما ورد فيه.',
        )}
        icon={(color, size) => (
          <Icon name={ticked ? 'checkbox' : 'square-outline'} size={size} color={color} />
        )}
        selected={ticked}
        showsChevron={false}
        metrics={{ paddingH: 0, lineWidth: 0 }}
        onPress={() => setTicked(!ticked)}
      />
      {message}
      <Action label={copy('Swear & Accept', 'أقسم وأوافق')} disabled={busy || !ticked} onPress={onSwear} />
    </SettingsCard>
  );
}

const styles = StyleSheet.create({ oath: { lineHeight: 22 } });
