/*
 * Plays the consent, account deletion and session windows the way a player meets them: set the
 * country, language or mood of the consent form, start the game, tap, and read back the recorded
 * answers. Prepare runs its settings ahead of the Play that depends on them, and a second Play is
 * a new start that finds what the first one stored. Many checks also look at the screen lock,
 * which a window takes and has to give back unless the game is about to quit. Look doubles as a
 * layout check and, on request, a source of pictures.
 */
#include "engine/core/Program.h"
#include "engine/device/DeviceLanguage.h"
#include "engine/device/Phone.h"
#include "engine/drawing/Canvas.h"
#include "engine/input/Input.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "foundation/localization/LocalizationHelper.h"
#include "game/lobby/settings/SettingPopup.h"
#include "platform/consent/account/AccountDeletionHelper.h"
#include "platform/consent/account/SessionExpiredHelper.h"
#include "platform/consent/VQConsentHelper.h"
#include "platform/core/Platform.h"
#include "sandbox/Command.h"
#include "sandbox/phone/Sheet.h"
#include "sandbox/Settings.h"
#include "tests/Await.h"
#include "tests/game/economy/ads/Watching.h"

using namespace Engine;
using namespace Q7NModule::VQConsent;
using Q7NModule::Core::ScreenLock;
using Sandbox::Command;
using Vorteq::Platform;

class Consent : public GameTest
{
protected:
    static void InGermany()
    {
        AskForConsent();
        Prepare([]
        {
            Command::Run({"country", "DE"});
            Command::Run({"language", "de"});
        });
    }
    // Every request is one line ending in a newline. The search starts at the character before the
    // last one, to pass over that final newline: in "a\nb\n" it finds the first newline and
    // returns "b\n". With a single line nothing is found, and adding 1 to npos gives 0, the whole
    // text.
    static std::string LastAdRequest()
    {
        const std::string lines = ReadFile(Folders::Data() / "ad-requests.log");
        return lines.substr(lines.rfind('\n', lines.size() - 2) + 1);
    }
    // Gives the window time to settle and then fails for any text that overflows or was cut down
    // to "…". Only roots that exist are searched, so one function serves all the windows; pictures
    // are taken only when SCREENS is set.
    static void Look(const std::string& picture)
    {
        Step(20);
        for (const char* root : {"VQConsent", "AccountDeletionConsentRoot(Clone)", "SessionExpiredRoot"})
            if (const Ptr<Node> node = Find(root))
                for (const Text* text : node->GetAllBelow<Text>())
                    EXPECT_FALSE(text->Overflows() || text->GetText() == "…") << text->GetNode().Path();
        if (std::getenv("SCREENS")) Shoot("consent_" + picture);
    }
};

TEST_F(Consent, AFirstStartInGermanyAsksTwiceAndARefusalCanBeTakenBack)
{
    InGermany();
    Play([]
    {
        EXPECT_NE(TextOf("PhoneSheet").find("Nutzungsbedingungen"), std::string::npos);
        ASSERT_EQ(Sandbox::Sheet::Front()->links.size(), 2u);
        Look("alert");
        Wait(30); // the player is not hurried
        Phone::Get().OpenURL(Sandbox::Sheet::Front()->links[1].url);
        WaitUntil([] { return Sandbox::Sheet::Front()->title == "Privacy Policy"; });
        Look("page");
        // Back closes the page only. The alert beneath is still there to be accepted.
        PressBack();
        Tap("SheetPositive");
        // The negative button is how the tests recognise the form, as the alert before it is
        // answered with the positive one.
        WaitUntil([] { return CanTap("SheetNegative"); });
        Look("form");
        Wait(30);
        Tap("SheetNegative");
        WaitForPage();
        WaitForAVideo();
        EXPECT_TRUE(Platform::IsTOSAgreed() && VQConsentBehaviour::IsGdprRejected());
        // npa=1 asks for ads that are not personalised, which is what the refusal has to lead to.
        EXPECT_EQ(LastAdRequest(), "sandbox/android/video npa=1\n");
    });
    Play([]
    {
        GoToLobby();
        WaitForLobby();
        WaitForAVideo();
        ::PopupUtility::Show<SettingPopup>();
        Tap("SettingPopup/Consent");
        Tap("SheetPositive");
        WaitUntilGone("ConsentCurtain");
        // The video already loaded was requested under the refusal. Watching it makes room for a
        // new request, and only that one can show the changed answer.
        AdManager::Instance()->ShowVideo("zone", [](auto) {});
        SkipVideo();
        Wait(2);
        EXPECT_EQ(LastAdRequest(), "sandbox/android/video npa=0\n");
    });
}

TEST_F(Consent, AYesCountsOnIosToo)
{
    InGermany();
    Prepare([] { Sandbox::Settings::Set("system", "ios"); });
    Play([]
    {
        WaitUntil([] { return CanTap("SheetNegative"); }); // the form
        Tap("SheetPositive");
        WaitForPage();
        EXPECT_FALSE(VQConsentBehaviour::IsGdprRejected());
    });
}

TEST_F(Consent, ADismissedAlertComesAgain)
{
    AskForConsent();
    // Nothing is stored when the alert is dismissed, so the second start must behave exactly like
    // the first.
    for (int start = 0; start < 2; ++start)
        Play([]
        {
            WaitFor("PhoneSheet");
            Step(5);
            PressBack();
            WaitForPage();
            EXPECT_FALSE(Platform::IsTOSAgreed());
        });
}

TEST_F(Consent, ASilentSdkLeavesTheAnswersOpenAndTheGameStarts)
{
    InGermany();
    // With the terms already agreed, the form is the only question left, and its failure cannot be
    // mistaken for an open alert.
    Prepare([] { Platform::SetTOSAgreed(true); });
    for (const char* mood : {"silent", "never-shows", "no-form"})
    {
        Prepare([mood] { Command::Run({"consent", mood}); });
        Play([]
        {
            WaitForPage();
            EXPECT_FALSE(Platform::IsShownTargetingAdsAgreed() || VQConsentBehaviour::IsGdprRejected());
        });
    }
}

TEST_F(Consent, APhoneCallIsNotTakenForTheFormThatNeverComes)
{
    InGermany();
    Prepare([]
    {
        Platform::SetTOSAgreed(true);
        Command::Run({"consent", "never-shows"});
    });
    Play([]
    {
        Wait(3);
        // Losing and regaining focus is also what a form would cause. It must not be recorded as
        // an answer.
        Scenes::Focus(false);
        Wait(1);
        Scenes::Focus(true);
        WaitForPage();
        EXPECT_FALSE(Platform::IsShownTargetingAdsAgreed());
    });
}

TEST_F(Consent, AWindowThatCannotBeMadeEndsItsStepAndFreesTheScreen)
{
    PrepareCleared(5);
    const ExpectedFailure expected("ModalRoot::Make");
    Play([]
    {
        WaitForLobby();
        std::map<std::string, std::string> files;
        for (const char* name :
             {"consent/ConsentWorld", "AccountDeletion/AccountDeletionConsent.portrait", "AccountDeletion/AccountDeletionFail",
              "AccountDeletion/AccountDeletionComplete", "SessionExpired/SessionExpiredQuit"})
            files[fmt::format("templates/{}.xml", name)] = "<";
        PackSource::Write(Folders::Data() / "damaged", files);
        Resources::Add(New<PackSource>(Folders::Data() / "damaged"), Resources::Priority::Downloaded);

        // The terms must be open again, or BeginAsync would have no window to make.
        Platform::SetTOSAgreed(false);
        // The plus turns the lambda into a plain function pointer, giving the list one type for
        // all three steps.
        for (const auto step : {VQConsentHelper::BeginAsync, AccountDeletionHelper::ShowCompleteAndQuitPopup,
                                +[] { return AccountDeletionHelper::ShowFailPopup({}); }})
        {
            Await(step());
            EXPECT_FALSE(ScreenLock::IsLock());
        }
        // These two return an answer, and a window that could not be made must count as no.
        for (const auto ask : {AccountDeletionHelper::Show, SessionExpiredHelper::Show}) EXPECT_FALSE(Await(ask()) || ScreenLock::IsLock());
        EXPECT_FALSE(Platform::IsTOSAgreed());
    });
}

TEST_F(Consent, KoreaWantsTwoTicksAndTheWindowLeavesThePlayersLanguageAlone)
{
    Prepare([]
    {
        Command::Run({"country", "KR"});
        Command::Run({"language", "ko"});
    });
    Play([]
    {
        WaitForPage();
        // The player's choice now differs from the phone's Korean. The window must speak Korean
        // and still leave Spanish stored, as checked at the end.
        LocalizationHelper::ChangeLanguage(DeviceLanguage::Spanish);
        Platform::SetTOSAgreed(false);
        const Task<> terms = VQConsentHelper::BeginAsync();
        EXPECT_EQ(TextOf("StartPlaying"), "시작하기");
        Tap("ConsentKR/Terms/Tick");
        EXPECT_FALSE(CanTap("ConsentKR/Start"));
        Tap("ConsentKR/Privacy/Tick");
        Look("korea");
        Tap("ConsentKR/Start");
        Await(terms);
        // The two ticks cover terms and privacy. The question about targeted ads counts as shown
        // but not as agreed.
        EXPECT_TRUE(Platform::IsTOSAgreed() && Platform::IsShownTargetingAdsAgreed() && !Platform::IsTargetingAdsAgreed());
        EXPECT_EQ(Store::Main().GetInt("Q7NMODULE_LOCALIZATION_LANGUAGE"), int(DeviceLanguage::Spanish));
        EXPECT_FALSE(IsShown("VQConsent"));
    });
}

TEST_F(Consent, TheOtherWindowsAndTheTrackingRequestRecordTheirAnswers)
{
    Play([]
    {
        WaitForPage();
        VQConsentBehaviour::ShowWindow(WindowType::TargetingAds);
        Tap("Ads/Tick");
        // The tick is recorded at once, without a button to confirm it.
        EXPECT_TRUE(Platform::IsTargetingAdsAgreed());
        Look("ads");
        VQConsentBehaviour::ShowWindow(WindowType::ConsentEU); // with a form, the ads are left to that
        Tap("ConsentWorld/Terms/Tick");
        Look("world");
        Tap("ConsentWorld/Start");
        EXPECT_TRUE(Platform::IsTargetingAdsAgreed());

        // Static, so that the listener needs no capture and never points at a variable that has
        // gone.
        static bool mayTrack = false;
        Platform::ATTAgree.Add([](bool isAgreed) { mayTrack = isAgreed; });
        VQConsentBehaviour::ShowWindow(WindowType::ATT);
        Tap("SheetPositive");
        WaitUntil([] { return mayTrack; });
    });
}

TEST_F(Consent, TheWindowsFitBothWaysUpInEveryLanguage)
{
    Play([]
    {
        WaitForPage();
        for (const std::string name :
             {"ConsentEU_Portrait", "ConsentEU_Landscape", "ConsentKR_Landscape", "AccountDeletion/AccountDeletionConsent.landscape"})
            for (const auto language : {DeviceLanguage::Korean, DeviceLanguage::Japanese, DeviceLanguage::Spanish, DeviceLanguage::German})
            {
                // The size has to suit the template before it is made. The test for "Portrait"
                // minds the case, and the other three names all mean landscape.
                Screen::SetSize(name.ends_with("Portrait") ? Vector2{720, 1280} : Vector2{1280, 720});
                SetSystemLanguage(language);
                Template::Named(name)->Make(&VQConsentBehaviour::Instance().GetNode());
                // For a name without a slash, npos plus 1 is 0 and the whole name is used.
                Look(name.substr(name.rfind('/') + 1));
                VQConsentHelper::FinishConsent();
            }
    });
}

TEST_F(Consent, DeletionTakesTwoTicksAndTheWordInEveryLanguage)
{
    PrepareCleared(5);
    Prepare([] { Command::Run({"language", "es"}); });
    Play([]
    {
        WaitForPage();
        Wait(2);
        const Task<bool> backedOut = AccountDeletionHelper::Show();
        // Backing out of the first window ends the task with false and frees the screen, so that a
        // second attempt can begin.
        PressBack();
        EXPECT_FALSE(Await(backedOut) || ScreenLock::IsLock());

        const Task<bool> agreed = AccountDeletionHelper::Show();
        Tap("Data/Tick");
        EXPECT_FALSE(CanTap("AccountDeletionConsent/Agree"));
        Tap("Subscriptions/Tick");
        Look("deletion");
        Tap("AccountDeletionConsent/Agree");
        // Back in the second window returns to the first and does not end the request, which is
        // why Agree has to be tapped again.
        PressBack();
        EXPECT_FALSE(IsShown("AccountDeletionConfirm(Clone)") || agreed.IsDone());
        Tap("AccountDeletionConsent/Agree");
        Tap("AccountDeletionConfirm_Input");
        // The field drops the space, the digit, the dash and the é, leaving CONFIR. The M below
        // completes CONFIRM, the word wanted in Spanish too.
        Input::Type("CON 1-FIRé");
        Step(2);
        EXPECT_FALSE(CanTap("AccountDeletionConfirm(Clone)/Agree"));
        Input::Type("M");
        Look("confirm");
        Tap("AccountDeletionConfirm(Clone)/Agree");
        EXPECT_TRUE(Await(agreed));

        const Task<> failure = AccountDeletionHelper::ShowFailPopup({});
        Look("failed");
        PressBack();
        EXPECT_TRUE(failure.IsDone() && !ScreenLock::IsLock());

        const Task<> end = AccountDeletionHelper::ShowCompleteAndQuitPopup();
        Look("complete");
        Tap("AccountDeletionComplete/Confirm");
        // Unlike the failure window, this one stays up and keeps the screen locked after its
        // button: the account is gone, and there is no game to return to.
        EXPECT_TRUE(end.IsDone() && IsShown("AccountDeletionComplete") && ScreenLock::IsLock());
    });
}

TEST_F(Consent, AnExpiredSessionIsLeftOnlyByQuitting)
{
    Play([]
    {
        const Task<bool> shown = SessionExpiredHelper::Show();
        // Neither waiting nor the back key may end the window; the task stays open until the
        // button is tapped, and then the program is quitting.
        Step(300);
        PressBack();
        Look("expired");
        EXPECT_FALSE(shown.IsDone());
        Tap("SessionExpiredQuit/Confirm");
        EXPECT_TRUE(Await(shown) && Program::IsQuitting());
    });
}
