/*
 * Checks the way from the start of the game to a page, and from one page to another. Tests of the
 * start put steps of their own into Director's lists, before or after a named step, and see what
 * the game does with them. Tests of switches ask SwitchSceneManager for pages, often before the
 * last request is finished, and compare the page, the counters and the callbacks. The rest looks
 * at what covers a switch, the loading screens, their tips and the curtain, and at the constant
 * texts.
 */
#include "engine/drawing/Atlas.h"
#include "engine/drawing/Window.h"
#include "engine/sound/AudioClip.h"
#include "engine/store/Folders.h"
#include "game/app/AppUpdateAssistant.h"
#include "game/app/ConstantText.h"
#include "game/app/CurtainHelper.h"
#include "game/app/Director.h"
#include "game/app/LevelRoad.h"
#include "game/app/LocalizationMediator.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/loading_tips/NormalLoadingPageRoot.h"
#include "game/data/SimpleSound.h"
#include "game/levels/BgmNameHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/DynamicThemeHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/LevelPage.h"
#include "game/play/PlayPage.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "platform/core/Profile.h"
#include "platform/lives/HeartSystemHelper.h"
#include "sandbox/Command.h"
#include "tests/GameTest.h"
#include "ui_framework/input_locks/ScreenLock.h"

#include "engine/scene/Layers.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
namespace Custom
{

namespace
{

using Q7NModule::Thimbrel::PageManager;
using Switcher = SwitchSceneManager;
using Tip = LoadingData::LoadingImageType;

struct StartTest : GameTest
{
    // Waits first, so it can be called right after a switch was asked for and gives the page the
    // switch ends on.
    static std::string Page()
    {
        WaitForPage();
        return PageManager::CurrentPage()->GetName();
    }
};

TEST_F(StartTest, TheQuestionAboutNotificationsHoldsUpNothing)
{
    Prepare([] { Sandbox::Command::Run({"notifications", "ask"}); });
    Play([]
    {
        WaitFor("PhoneSheet");
        // The sheet is still open here, so the page has to be reached without an answer.
        EXPECT_EQ(Page(), "PlayPage");
        Tap("SheetPositive");
        WaitUntilGone("PhoneSheet");
    });
}

TEST_F(StartTest, TheFirstRunOpensLevelOneAndTheNextTheLobby)
{
    Play([]
    {
        WaitUntil([] { return Director::IsSplashLoadingEnd; });
        Step(2);
        EXPECT_EQ(WaitFor("SplashView/Logo").Layer(), Layers::Number("Loading")) << "the switcher's camera does not see it";
        EXPECT_EQ(Page(), "PlayPage");
        EXPECT_EQ(CurrentGameData::LevelIndex(), 1);
        EXPECT_FALSE(IsShown("SplashView"));
    });
    Play([]
    {
        // Level one was opened in the run before but not won; that it is no longer the first run
        // is enough to lead to the lobby.
        EXPECT_EQ(Page(), "LevelPage");
        EXPECT_EQ(Switcher::CurrentPage, PageType::Level);
        // At 60 frames a second, 30 frames go to the splash and 60 to the rest.
        EXPECT_LE(Frame.Count, 90) << "half a second of splash, and a second for the rest with the lobby's entry steps";
    });
}

TEST_F(StartTest, MemoryHoldsWhatIsSeenAndHeard)
{
    PrepareCleared(25);
    PlayAndKill([]
    {
        // Art is counted by drawing it, which needs a window even though nobody sees it.
        ASSERT_TRUE(Window::Open({.isOffscreen = true}));
        // Emptying the atlas and drawing once leaves in it only what the present screen needs, not
        // what earlier screens brought. The shift by 20 rounds down to whole megabytes, so a limit
        // of 42 admits all below 43.
        const auto megabytesOfArt = []
        {
            Atlas::Clear();
            Window::Draw();
            return Atlas::Bytes() >> 20;
        };
        WaitForLobby();
        EXPECT_LE(megabytesOfArt(), 42);
        EnterLevel(26);
        WaitForTurn();
        EXPECT_LE(megabytesOfArt(), 42);
        // The limit holds for each track by itself: 3 << 20 is 3,145,728 bytes.
        for (const std::string_view music : {BgmNameHelper::GetMainBgm(), BgmNameHelper::GetPlayBgm()})
            EXPECT_LE(AudioClip::Named(music)->Bytes(), 3 << 20) << music;
    });
}

TEST_F(StartTest, StepsThatFailDoNotKeepTheGameFromStarting)
{
    const ExpectedFailure expected("sour milk");
    // This step fails after a frame, from inside a running task, while the late one below throws
    // at once from a plain function. The start has to get over both.
    const ListEntry early(Director::BeforePlatform, Director::Early::GameSave + 1, []() -> Task<>
    {
        co_await Frame.Next();
        throw std::runtime_error("sour milk");
    });
    const ListEntry late(Director::WithPlatform, Director::Late::GiftRewards, [] { throw std::runtime_error("sour milk"); });
    bool wasLastStepRun = false;
    // The flag tells that the later steps were still run although one of them threw.
    const ListEntry last(Director::WithPlatform, Director::Late::FirstRunLogs, [&] { wasLastStepRun = true; });
    PlayAndKill([&]
    {
        EXPECT_EQ(Page(), "PlayPage");
        EXPECT_TRUE(wasLastStepRun);
        // The start is over by now, so a second call must be refused with a line in the log
        // instead of running the steps again.
        Director::InitializeBeforePlatform().Start();
        EXPECT_TRUE(WasLogged("Called Director.InitializeBeforePlatform :: Process Canceled"));
    });
}

TEST_F(StartTest, TheLevelSetIsDrawnBeforeAnythingIsLoaded)
{
    std::string tag;
    // DataSet - 1 places the step just ahead of the loading of the data set. The prefix noted here
    // must therefore be chosen already.
    const ListEntry first(Director::BeforePlatform, Director::Early::DataSet - 1, [&]
    {
        tag = Vorteq::Profile::Prefix();
        return Task<>::Done();
    });
    const std::string drawn = PlayAndKill([&]
    {
        // The step has to have run before the tag is handed back, or it would still be blank.
        WaitUntil([] { return Director::IsDirectorPreInitialized; });
        return tag;
    });
    EXPECT_EQ(drawn, ".MASTER");
}

TEST_F(StartTest, EachChangeOfTheVersionIsToldOnce)
{
    using Assistant = AppUpdateAssistant;
    const ExpectedFailure expected("");
    std::string told;
    // The handler that throws must not keep the next one from hearing of the change.
    const ListEntry fails(Assistant::UpdateHandlers, Assistant::Handler::EntityGuide, [](auto&, auto&) { throw std::runtime_error("no"); });
    const ListEntry hears(Assistant::UpdateHandlers, Assistant::Handler::LeaderboardChange,
                          [&](auto& from, auto& to) { told += from.ToString() + ">" + to.ToString(); });
    // Each version is compared with the last one that was understood. The first run has nothing to
    // compare with, and a repeated version is no change. 26.beta cannot be read, so it is told to
    // nobody and not remembered: the last entry still starts from 26.1300.0. It also shows that a
    // step back counts as a change. The expected texts have one zero at the end because the parts
    // are printed as numbers.
    const std::pair<const char*, const char*> starts[] = {{"26.1201.00", ""},
                                                          {"26.1300.00", "26.1201.0>26.1300.0"},
                                                          {"26.1300.00", ""},
                                                          {"26.beta", ""},
                                                          {"26.1201.00", "26.1300.0>26.1201.0"}};
    for (const auto& [version, change] : starts)
    {
        Prepare([&] { Sandbox::Command::Run({"app-version", version}); });
        // Every run begins with a blank string and gives its own back, so a change told in one run
        // does not show up in the next.
        const std::string heard = PlayAndKill([&]
        {
            WaitForPage();
            // The failing handler is called just when there is a change, so its line in the log
            // and the text told must come together or not at all.
            EXPECT_EQ(WasLogged("runtime_error On EntityGuide's OnAppUpdated Process..."), !told.empty());
            return told;
        });
        EXPECT_EQ(heard, change) << version;
    }
}

TEST_F(StartTest, AChangeOfTheNetworkIsToldOnce)
{
    PlayAndKill([]
    {
        WaitForPage();
        std::vector<bool> told;
        Director::OnNetworkStatusChanged.Add([&](bool isReachable) { told.push_back(isReachable); });
        for (const char* state : {"offline", "online"})
        {
            Sandbox::Command::Run({state});
            // Three seconds leave time for a repeated message, which would show as an extra entry
            // in the list.
            Wait(3);
        }
        EXPECT_THAT(told, testing::ElementsAre(false, true));
    });
}

// ---- switches

TEST_F(StartTest, OneSwitchRunsAtATime)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForPage();
        int completed = 0;
        // The second tap comes while the first switch is running and is dropped: one callback and
        // one entry into the level are expected below. The 2 is the time in seconds that the
        // switch has to last.
        for (int tap = 0; tap < 2; ++tap) Switcher::SwitchPage<PlayPage>(PlayPageParam::OfLevel(6), [&] { ++completed; }, 2);
        const double start = Frame.RealTime;
        WaitUntil([]
        {
            EXPECT_TRUE(Switcher::IsAwayFromLobby());
            return !Switcher::OnLoadingBeforeWait;
        });
        // The flags do not fall together: when OnLoadingBeforeWait ends, OnLoading is still set,
        // and the level is already there behind the loading screen.
        EXPECT_TRUE(Switcher::OnLoading && CurrentGameData::IsInitialized());
        EXPECT_EQ(Page(), "PlayPage");
        EXPECT_NEAR(Frame.RealTime - start, 2, 0.05);
        EXPECT_EQ(completed, 1);
        EXPECT_EQ(CurrentGameData::EnterCount, 1);

        // Unlike the second tap above, a request for another page right after this one is not
        // lost: the game ends in level 3.
        Switcher::SwitchPage<LevelPage>(LevelPageParameters{.previousLevelIndex = 6});
        Switcher::SwitchPage<PlayPage>(PlayPageParam::OfLevel(3));
        EXPECT_EQ(Page(), "PlayPage");
        EXPECT_EQ(CurrentGameData::LevelIndex(), 3);
        EXPECT_EQ(Switcher::SwitchSceneCount, 4);
        GoToLobby();
        // The 6 came with the lobby request that was overtaken, and it is still there when the
        // lobby is reached.
        EXPECT_EQ(Switcher::levelPageParameters->previousLevelIndex, 6);

        // A weak reference does not keep the page alive, so it tells below whether the lobby was
        // kept or built anew.
        const Weak<Object> lobby = PageManager::CurrentPage().Get();
        // Going from the lobby to the lobby refreshes the page. The loading screen stays for about
        // a second, still up at 0.95 and gone at 1.05, the page object remains, and neither the
        // callback nor the count of scene switches moves.
        Switcher::SwitchPage<LevelPage>(std::nullopt, [&] { ++completed; });
        Wait(0.95);
        EXPECT_TRUE(IsShown("NormalRoot"));
        Wait(0.1);
        EXPECT_TRUE(!Switcher::OnLoading && lobby);
        EXPECT_EQ(completed, 1);
        EXPECT_EQ(Switcher::SwitchSceneCount, 5);
    });
}

TEST_F(StartTest, APageThatCannotBeEnteredLeadsToTheLobby)
{
    const ExpectedFailure expected[]{"has no board", "has no goal"};
    PrepareCleared(1);
    Play([]
    {
        WaitForPage();
        const Ref<PlayPageParam> damaged = PlayPageParam::OfLevel(2);
        // Forty bytes are too few to hold the board.
        damaged->levelBytes->resize(40);
        Switcher::SwitchPage<PlayPage>(damaged);
        EXPECT_EQ(Page(), "LevelPage");
        const Ref<PlayPageParam> ofALaterVersion = PlayPageParam::OfLevel(2);
        auto level = FixedRecordSerializer::FixedRecordsSerializationManager::Read(*ofALaterVersion->levelBytes, "").value();
        // These bytes read well, but no mission has the index 999, so the level is left without a
        // goal.
        for (auto& mission : *level.missions) mission.missionIndex = 999;
        ofALaterVersion->levelBytes = Q7NModule::FixedRecords::Serialize(level);
        Switcher::SwitchPage<PlayPage>(ofALaterVersion);
        EXPECT_EQ(Page(), "LevelPage") << "it would be won at once";
        // No page is registered under 77, so the lobby stays and CurrentPage must not take the
        // number over.
        Switcher::SwitchPage(PageType(77));
        EXPECT_EQ(Page(), "LevelPage");
        EXPECT_EQ(Switcher::CurrentPage, PageType::Level);
        EnterLevel(2);
        WaitForTurn();
        Switcher::SwitchPage<PlayPage>(damaged);
        EXPECT_EQ(Page(), "LevelPage") << "also where the page is only refreshed";
        EnterLevel(2);
        WaitForTurn();
        // Counted with level 2 already running, so that only the damaged level's attempt can
        // change the number.
        const int lives = Q7NModule::HeartSystem::HeartSystemHelper::GetCurrentHeartCount();
        LevelRoad::Start(damaged);
        WaitForLobby();
        EXPECT_EQ(Q7NModule::HeartSystem::HeartSystemHelper::GetCurrentHeartCount(), lives) << "a level that does not open costs nothing";
    });
}

// A page for the next test alone. Its parameter is an int, and once registered it can be made from
// the tag of the same name in the scene written there.
class AtticPage : public Page<int>
{
    DESCRIBE(AtticPage, CustomPageHandler)
};
REGISTER(AtticPage)

TEST_F(StartTest, APageWithASceneOfItsOwnIsLoadedAndUnloaded)
{
    constexpr auto attic = PageType(20);
    std::string diary;
    const ListEntry route(Switcher::Pages, attic, [&]
    {
        // The comma first writes to the diary and then returns a finished task. The parameter
        // arrives in a std::any, and any_cast throws unless it holds exactly an int, which is why
        // the switch below passes a plain 7.
        return PageRoute{.pageName = "AtticPage",
                         .sceneName = "Attic",
                         .Load = [&](std::any param) { return diary += fmt::format("load{} ", std::any_cast<int>(param)), Task<>::Done(); },
                         .Unload = [&] { return diary += "unload ", Task<>::Done(); }};
    });
    WriteFile(Ground::Folder() / "templates/Attic.xml",
              R"(<node name="Attic"><PageParent/><node name="AtticPage"><AtticPage/></node></node>)");
    PrepareCleared(1);
    Play([&]
    {
        // Without this source the scene file written above would not be found.
        Resources::Add(New<FolderSource>(Ground::Folder()), Resources::Priority::Loose);
        WaitForPage();
        // Added after the first page is there, so the scenes of the start stay out of the diary.
        Scenes::Loaded.Add([&](Scene& scene) { diary += scene.Name() + " "; });
        Switcher::SwitchPage<AtticPage>(7);
        EXPECT_TRUE(Q7NModule::Core::ScreenMultiLock::IsLock() && IsShown("Match3DLoadingPageRoot"));
        EXPECT_EQ(Page(), "AtticPage");
        EXPECT_EQ(Switcher::CurrentPage, PageType::Level);
        Switcher::SwitchPage(PageType::Level);
        EXPECT_EQ(Page(), "LevelPage");
        // Each way passes through EmptyScene. Load runs once its scene is there, and Unload runs
        // before the scene is left.
        EXPECT_EQ(diary, "EmptyScene Attic load7 unload EmptyScene MainScene ");
    });
}

// ---- loading screens

TEST_F(StartTest, TheLoadingScreenSuitsTheSwitch)
{
    using Theme = DynamicThemeHelper::Theme;
    PrepareCleared(8);
    PlayAndKill([]
    {
        WaitForPage();
        LoadingScreens& screens = *Switcher::Instance().GetNode().GetBelow<LoadingScreens>(true);
        // No switch is running that would show the cover, so it is switched on by hand.
        Switcher::Instance().GetNode().Find("Cover")->SetActive(true);
        const auto expectTextsToFit = [&]
        {
            // Going backwards makes each check end in the first language of the list.
            for (const DeviceLanguage language : LocalizationMediator::SupportedLanguages() | std::views::reverse)
            {
                LocalizationMediator::ChangeLanguage(language);
                // The texts need a frame to take on the new language before they can be measured.
                Step();
                for (const Text* text : screens.GetNode().GetAllBelow<Text>()) EXPECT_FALSE(text->Overflows()) << text->GetText();
            }
        };
        // The place the switch leads to can outweigh the theme: with the same HardLevel, a switch
        // to the lobby shows NormalRoot and one to a Match3D level shows its own screen.
        const std::tuple<Theme, PageType, const char*> cases[] = {{Theme::HardLevel, PageType::Play, "hardRoot"},
                                                                  {Theme::SuperHardLevel, PageType::Play, "superHardRoot"},
                                                                  {Theme::ChallengeLevel, PageType::Play, "challengeLevelRoot"},
                                                                  {Theme::MiniGame, PageType::MiniGame, "miniGameLevelRoot"},
                                                                  {Theme::HardLevel, PageType::Match3DLevel, "Match3DLoadingPageRoot"},
                                                                  {Theme::HardLevel, PageType::Level, "NormalRoot"},
                                                                  {Theme::DailyEvent, PageType::Play, "TutorialHammer"}};
        for (const auto& [theme, to, shown] : cases)
        {
            DynamicThemeHelper::SetTheme(theme);
            screens.ActivateLoadingPageRootByTheme(to == PageType::Level, to);
            EXPECT_TRUE(IsShown(shown)) << shown;
            // The texts of NormalRoot are measured below, tip by tip.
            if (theme != Theme::DailyEvent && to != PageType::Level) expectTextsToFit();
        }
        for (const auto& data : LoadingData::NewImageUnlockLevel())
        {
            Find("NormalRoot")->Get<NormalLoadingPageRoot>()->ShowLoading(data.LoadingImageType);
            // Each type in the list has to bring a tip of its own.
            EXPECT_FALSE(IsShown("DefaultTip"));
            expectTextsToFit();
        }
    });
}

TEST(LoadingTips, ComeWithTheirLevelsAndTakeTurns)
{
    // The order is shuffled, so only the members can be compared.
    const auto rotation = [] { return std::set(LoadingData::ShuffledImageTypes().begin(), LoadingData::ShuffledImageTypes().end()); };
    EXPECT_EQ(LoadingData::GetRandomType(), Tip::Line);
    EXPECT_EQ(LoadingData::GetLoadingImageType(true, 5), Tip::CharacterBoosterRed);
    std::set<Tip> seen;
    // Five draws must give five different tips, so none comes again before the others have had
    // their turn. Plain chance would not ensure that.
    for (int i = 0; i < 5; ++i) seen.insert(LoadingData::GetLoadingImageType(true, 6));
    EXPECT_EQ(seen, (std::set{Tip::Line, Tip::Bomb, Tip::Rocket, Tip::Rainbow, Tip::CharacterBoosterRed}));

    EXPECT_FALSE(LoadingData::GetLoadingDataAtLevel(141));
    LoadingData::ResetShuffledImageTypes(300);
    EXPECT_EQ(rotation().size(), 12u);
    // The tip for level 150 belongs to the green character and is forced only while he is the one
    // selected.
    CharacterBoosterHelper::SelectBooster(CustomCharacterBoosterIndex::Rainbow);
    EXPECT_FALSE(LoadingData::GetMustExposeImageData(150));
    CharacterBoosterHelper::SelectBooster(CustomCharacterBoosterIndex::Green);
    EXPECT_EQ(LoadingData::GetLoadingImageType(true, 150), Tip::CharacterBoosterGreen);
    // Once shown, the tip is noted in the store and joins the rotation, which grows from 12 to 13.
    EXPECT_EQ(Store::Main().GetInt("LoadingImage_Exposed_CharacterBoosterGreen", 0), 1);
    EXPECT_EQ(LoadingData::GetLoadingImageType(true, 141), Tip::CharacterBoosterGreen);
    EXPECT_EQ(rotation().size(), 13u);
}

// ---- small things

TEST_F(StartTest, TheCurtainFallsAndRisesAgain)
{
    PlayAndKill([]
    {
        WaitForTurn();
        // With no curtain down there is nothing to wait for, so the task is done at once despite
        // the second it was given.
        EXPECT_TRUE(CurtainHelper::HideAsync(1).IsDone());
        CurtainHelper::ShowAsync(Switcher::MainCamera(), 10000, 0, {Ref<Node>(&WaitFor("Moves"))}).Start();
        EXPECT_TRUE(CurtainHelper::IsShowing());
        Step();
        EXPECT_FALSE(CanTap("Gear"));

        // This hide would end after one second, but at 0.5 a new show takes over. The check comes
        // at 1.6, when both times have run out and a hide still at work would have lifted the
        // curtain.
        CurtainHelper::HideAsync(1).Start();
        Wait(0.5);
        CurtainHelper::ShowAsync(Switcher::MainCamera(), 0, 1).Start();
        Wait(1.1);
        EXPECT_TRUE(CurtainHelper::IsShowing()) << "the hide that was overtaken must not lift it";
        const Task<> hidden = CurtainHelper::HideAsync(0.2f);
        WaitUntil([&] { return hidden.IsDone(); });
        EXPECT_FALSE(CurtainHelper::IsShowing() || IsShown("Veil"));
        EXPECT_TRUE(CanTap("Gear"));

        CurtainHelper::ShowAsync(Switcher::MainCamera(), 0, 0).Start();
        Switcher::SwitchPage(PageType::Level);
        WaitForLobby();
        EXPECT_FALSE(CurtainHelper::IsShowing()) << "it hides the next page";
    });
}

TEST_F(StartTest, EveryConstantTextHasWords)
{
    Prepare([]
    {
        LocalizationMediator::Initialize();
        // Covers the keys 0 to 41; the bound has to grow with the enum, or new keys go unchecked.
        for (int key = 0; key < 42; ++key)
        {
            const std::string text = Const::Text::GetLocalizedString(Const::ConstantTextKey(key));
            // A backslash left in the text would be an escape that was not turned into its
            // character.
            EXPECT_TRUE(!text.empty() && text.find('\\') == text.npos) << key;
        }
    });
}

}

}
