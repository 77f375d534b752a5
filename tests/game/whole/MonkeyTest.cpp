// A monkey plays the game: it taps, drags, presses the back key, resizes the window and leaves the game, while the network comes and goes,
// the servers answer late or wrongly, the disk is full and the phone rings. It starts the game by links, in other languages, and plays on
// a second phone too. Some of its days it is a tester, with the makers' panel and keys. Now and then all trouble ends, and then taps alone
// must lead to the lobby or to a board.
//
//     cmake --preset soak && cmake --build --preset soak
//     MONKEY_INPUTS=200000 MONKEY_SEED=7 build/soak/whole --gtest_filter='*Monkey*'

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Pointers.h"
#include "engine/interface/Button.h"
#include "engine/scene/Scene.h"
#include "foundation/utility/Watchdog.h"
#include "game/app/LevelRoad.h"
#include "game/app/SwitchSceneManager.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/lobby/LevelPage.h"
#include "game/modes/match3d/Match3DPlayPage.h"
#include "game/modes/minigame/MiniGame.h"
#include "game/play/PlayPage.h"
#include "game/ui/PopupUtility.h"
#include "platform/core/Profile.h"
#include "sandbox/backend/Accounts.h"
#include "sandbox/backend/band/Bands.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "sandbox/phone/StandInActivation.h"
#include "tests/GameTest.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/makers/GameSpeed.h"
#include "ui_framework/pages/PageManager.h"

#include <csignal>
#include <deque>
#include <fmt/ranges.h>
#include <random>
#include <sys/resource.h>

namespace
{

using namespace Engine;
using Sandbox::Command, Sandbox::Servers, Sandbox::Trouble;

bool isPlaying = false; // after that the game is taken down, in any order

/// What must not be is logged as an error, and fails the test unless the monkey's trouble explains it.
void ReadTheLog()
{
    isPlaying = true;
    static const auto show = Log::Sink;
    Log::Sink = [](LogLevel level, std::string_view text)
    {
        show(level, text);
        const char* const explained[] = {
            "LustraneHelper.", "admob is not loaded", "is upper than Current Version", "the system does not answer", "TalvorLoginFail",
            "called by CountryOf", "Activated Screen", "UpdateDeviceId fail", "Error at Herorush reward", "(TeamCandy",
            "isFirstRun is Wrong", // after a first run that was killed
            "NetworkNotReachable", // the store, while it cannot be reached
            "Q7NBandchestServerConnector :: CallRestApi", // the teams' events, likewise
            "json deserialize error", // the makers' sheets, which answer with a page when they have none of that name
            "Error! Check log", // a tester is shown each of them
            // what only testers read, and only in one language
            "마지막으로 시작한 시즌이 없습니다.", "다음 시즌이 존재하지 않습니다.", "레벨 쿼리문을 입력해주세요", "oneBasedDestFaceIndexes",
            "All Bundle Data Cleared!", "Character Booster Canceled", "1 to 4 have room", "there is no time", "be matched in threes",
            "cannot be collected", "TryAddBooster) Fail state"}; // a tester's pieces fill the gauge of a lost level
        const auto isIn = [&](const char* words) { return text.find(words) != text.npos; };
        if (isPlaying && level >= LogLevel::Error && std::ranges::none_of(explained, isIn)) ADD_FAILURE() << text;
    };
}

/// What strangers may call themselves, and write.
constexpr const char* words[] = {"Ann",
                                 "Ann",
                                 "Ann",
                                 "</color><size=900><sprite=3>",
                                 "{0} {1:d} %s %n",
                                 "안녕 Zoë 🍬",
                                 "\n\t\"'\\;--",
                                 "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW",
                                 " ",
                                 "-7"};

struct Outing
{
    DESCRIBE_RECORD(Outing, inputs, screens)
    int inputs = 0; // fewer than were asked for when it has found the way out of the game
    std::vector<std::string> screens; // that it has seen
};

/// The monkey during one run of the game.
class Monkey
{
public:
    explicit Monkey(unsigned seed) : dice(seed) {}

    Outing MakeInputs(int count)
    {
        ReadTheLog();
        Calm();
        if (OneIn(2)) FindTheWayHome(), OneIn(2) ? VisitTheTeam() : PlayALevelOfAnotherKind();
        if (OneIn(3)) StirUpTrouble();
        while (inputs < count && !Program::IsQuitting() && !testing::Test::HasFailure())
        {
            MakeInput();
            GameTest::Step(OneIn(12) ? Between(10, 60) : Between(0, 3));
            LookAround();
            if (OneIn(40)) StirUpTrouble();
            if (++inputs % InputsBetweenCalms == 0 || inputs == count) FindTheWayHome();
            if (std::string calls; Orlath::Watchdog::TryGetStacktrace(calls)) ADD_FAILURE() << "the game hung in\n" << calls;
        }
        if (testing::Test::HasFailure()) TellTheStory();
        isPlaying = false;
        return {inputs, {screens.begin(), screens.end()}};
    }

private:
    static constexpr int InputsBetweenCalms = 500, TriesForTheWayHome = 1000;

    int Between(int least, int most) { return least + int(dice() % unsigned(most - least + 1)); }
    bool OneIn(int cases) { return Between(1, cases) == 1; }
    const char* SomeWords() { return words[Between(0, int(std::size(words)) - 1)]; }
    template <class T> T OneOf(std::initializer_list<T> all) { return all.begin()[Between(0, int(all.size()) - 1)]; }
    Vector2 Anywhere() { return {float(Between(0, int(Screen::Size().x))), float(Between(0, int(Screen::Size().y)))}; }

    void Note(std::string deed)
    {
        if (std::getenv("VERBOSE")) fmt::print(stderr, "monkey {}: {}\n", inputs, deed);
        story.push_back(std::move(deed));
        if (story.size() > 25) story.pop_front();
    }
    void TellTheStory()
    {
        fmt::print(stderr, "After {} inputs; the last ones:\n    {}\n", inputs, fmt::join(story, "\n    "));
        GameTest::Shoot("failed_Monkey");
    }
    void LookAround()
    {
        if (SwitchSceneManager::SwitchSceneCount == 0) return;
        if (const auto popup = PopupUtility::CurrentPopup()) screens.insert(popup->GetNode().Name());
        else if (LevelPage::Instance) screens.insert(fmt::format("{}Tab", LevelPage::Instance->CurrentTabType().ToString()));
        else if (const auto page = Q7NModule::Thimbrel::PageManager::CurrentPage()) screens.insert(page->GetNode().Name());
    }

    // ---- the hands

    void MakeInput()
    {
        const int lot = Between(1, 100);
        if (lot <= 40) return TapAControl();
        if (lot <= 62) return PlayOnTheBoard();
        if (lot <= 72) return TapAt(Anywhere(), "anywhere");
        if (lot <= 86) return Drag();
        if (lot <= 90) return TapTwoControlsAtOnce();
        if (lot <= 95) return PressBack();
        if (lot <= 97) return HeadSomewhere();
        if (lot <= 98) return Resize();
        if (lot <= 99) return OneIn(3) ? TakeACall() : Leave();
        Note("the window loses its touches");
        Input::Press(Anywhere());
        GameTest::Step(Between(1, 30));
        Input::CancelTouches();
    }
    void TapAt(Vector2 place, std::string_view what)
    {
        Note(fmt::format("taps {} at {:.0f}, {:.0f}", what, place.x, place.y));
        GameTest::TapAt(place);
    }
    /// One of those within reach; to find them all would take ten times as long.
    Node* AnyControl()
    {
        if (!Pointers::IsEnabled() || !Camera::Main()) return nullptr;
        std::vector<Control*> controls;
        for (const Ref<Scene>& scene : Scenes::All()) std::ranges::copy(scene->Root().GetAllBelow<Control>(), std::back_inserter(controls));
        std::ranges::copy(Scenes::Kept().Root().GetAllBelow<Control>(), std::back_inserter(controls));
        std::ranges::shuffle(controls, dice);
        for (const Control* control : controls)
        {
            if (!control->IsInteractable()) continue;
            const Node* const top = Pointers::Top(GameTest::OnScreen(control->GetNode()));
            if (top && top->IsBelow(control->GetNode())) return &control->GetNode();
        }
        return nullptr;
    }
    void TapAControl()
    {
        const Node* const control = AnyControl();
        if (!control) return TapAt(Anywhere(), "anywhere");
        if (control->Path().find("ExitPopup") != std::string::npos && !OneIn(10)) return PressBack(); // or it would leave all the time
        TapAt(GameTest::OnScreen(*control), control->Path());
        Input::Type(SomeWords()); // where nobody writes, nothing happens
    }
    void TapTwoControlsAtOnce()
    {
        const Node *const first = AnyControl(), *const second = AnyControl();
        if (!first) return;
        Note(fmt::format("taps {} and {}", first->Path(), second->Path()));
        const Vector2 one = GameTest::OnScreen(*first), other = GameTest::OnScreen(*second);
        Input::Press(one, 0);
        Input::Press(other, 1);
        GameTest::Step();
        Input::Release(one, 0);
        Input::Release(other, 1);
        GameTest::Step();
    }
    void PlayOnTheBoard()
    {
        Note("plays");
        if (GameTest::DoAsTheHandShows()) return;
        if (SwitchSceneManager::ShownPage() == PageType::Match3DPlay) return PickSweets();
        if (!GameTest::IsPlayersTurn()) return HeadForALevel();
        if (OneIn(12)) return Note("is lucky"), GameTest::WinLevel();
        if (OneIn(20)) return Note("is unlucky"), GameTest::LoseLevel();
        if (Q7NModule::Thimbrel::PageManager::CurrentPage().As<Custom::PlayPage>()->Controller()->GetBestInteraction())
            GameTest::MakeMove();
    }
    void HeadForALevel()
    {
        for (const char* way : {"ReadyPopup/Play", "ClearPopup/Next", "FailPopup/Retry", "Start/Play", "Popup/Close"})
            if (GameTest::CanTap(way)) return TapAt(GameTest::OnScreen(*GameTest::Find(way)), way);
        GameTest::Step(20);
    }
    /// The ways that chance alone seldom finds to their end.
    void HeadSomewhere()
    {
        switch (Between(1, 8))
        {
        case 1: return Follow({"TopBar/Settings", "SettingPopup/SignIn", "SaveYourProgressPopup/Facebook", "SheetChoice0"});
        case 2: return Follow({"TopBar/CoinBar", "StorePopup/Buy", OneOf({"SheetPositive", "SheetChoice0", "SheetChoice1"})});
        case 3: return VisitTheTeam();
        case 4: return Follow({OneOf({"LeaderBoardTab", "EventTab", "ShopTab"})});
        case 5: return PlayALevelOfAnotherKind();
        default: return UseTheMakersTools();
        }
    }
    /// Its feature offers it to few players, and on few days.
    void PlayALevelOfAnotherKind()
    {
        using enum Custom::LevelPlayMode;
        if (!IsAtHome() || !LevelPage::Instance) return;
        const auto kind = OneOf({MiniGame, MiniGame2, Match3D, Challenge, DailyEvent, MarshmallowCup});
        Note(fmt::format("plays a level of the kind {}", NameOf(kind)));
        const int number = Between(1, 8); // each kind has so many
        if (kind == Match3D)
            SwitchSceneManager::SwitchPage<Custom::Match3DPlayPage>(Custom::Match3DPlayParam{number, Custom::Match3D::Level::Load(number)});
        else if (auto level = Custom::PlayPageParam::Of(kind, number)) LevelRoad::Start(std::move(level));
    }
    void PickSweets()
    {
        for (int count = Between(3, 12); count > 0; --count)
        {
            GameTest::TapAt(Screen::Size() * Vector2(float(Between(15, 85)), float(Between(25, 75))) * 0.01f);
            GameTest::Step(Between(1, 20));
        }
    }
    /// Nothing happens unless it is a tester today.
    void UseTheMakersTools()
    {
        Note("looks for the makers' panel");
        for (int finger = 0; finger < 3; ++finger) Input::Press(Anywhere(), finger);
        GameTest::Step(40);
        for (int finger = 0; finger < 3; ++finger) Input::Release(Anywhere(), finger);
        GameTest::Step(5);
        const Key held = OneOf({Key::LeftControl, Key::LeftAlt, Key::LeftShift, Key::None}), key = Key(Between(1, int(Key::Slash)));
        if (held == Key::LeftShift && key == Key::F1) return; // makes the game hang, for who tries the watch over it
        Note(fmt::format("presses {} and {}", NameOf(held), NameOf(key)));
        for (const Key each : {held, key}) Input::PressKey(each), GameTest::Step();
        for (const Key each : {held, key}) Input::ReleaseKey(each), GameTest::Step();
    }
    /// He joins or founds one, asks for lives, talks, looks at his mates, and fills the jars.
    void VisitTheTeam()
    {
        if (!GameTest::CanTap("TeamTab")) return;
        if (OneIn(2)) Follow({"TeamTab", "Band_TeamListItem/View", "TeamInfoPopup/Join", "InputNamePopup/Name", "InputNamePopup/Ok"});
        else Follow({"TeamTab", "TeamTabView/Tabs/Create", "Form/Name", "Card/Create", "InputNamePopup/Name", "InputNamePopup/Ok"});
        Follow({"TeamTabView/Group/Ask", "Line/Words", "Line/Send", "TeamTabView/Group/Top", "TeamInfoPopup/Band_TeamMemberListItem"});
        if (OneIn(2))
            Follow({"TeamInfoPopup/Close", "HomeTab", "TeamCandyJarIcon", "TeamCandyJarStartPopup/Join", "EventStartRewardPopup/Claim"});
    }
    void Follow(std::initializer_list<const char*> ways)
    {
        for (const char* way : ways)
        {
            if (GameTest::CanTap(way)) TapAt(GameTest::OnScreen(*GameTest::Find(way)), way);
            Input::Type(SomeWords());
            GameTest::Step(Between(30, 90));
        }
    }
    void Drag()
    {
        const Vector2 from = Anywhere();
        const Vector2 to = OneIn(2) ? Anywhere() : from + OneOf<Vector2>({{70, 0}, {-70, 0}, {0, 70}, {0, -70}});
        Note(fmt::format("drags from {:.0f}, {:.0f} to {:.0f}, {:.0f}", from.x, from.y, to.x, to.y));
        GameTest::Drag(from, to, Between(1, 4));
    }
    void PressBack()
    {
        Note("presses back");
        GameTest::PressBack();
    }
    void Resize()
    {
        const Vector2 size = OneOf<Vector2>({{720, 1280}, {720, 1280}, {720, 1640}, {1280, 720}, {960, 1280}, {360, 480}});
        Note(fmt::format("resizes to {} by {}", size.x, size.y));
        Screen::SetSize(size);
    }
    void Leave()
    {
        const DateTime now = DateTime::Now();
        const int untilMidnight = int((now.Date().AddDays(1) - now).TotalSeconds()) - Between(0, 3);
        const int seconds = std::max(OneOf({1, 1, 20, 20, 600, 4 * 3600, 30 * 3600, untilMidnight, untilMidnight}), 1);
        Note(fmt::format("leaves for {} s", seconds));
        GameTest::Pass(TimeSpan::FromSeconds(seconds));
    }
    void TakeACall()
    {
        Note("takes a call");
        Scenes::Focus(false);
        GameTest::Step(Between(0, 60));
        GameTest::Pass(TimeSpan::FromSeconds(Between(1, 300)));
        Scenes::Focus(true);
    }

    // ---- the world

    void Order(Sandbox::Words words)
    {
        Note(fmt::format("sandbox {}", fmt::join(words, " ")));
        Command::Run(std::move(words));
    }
    static bool HasAccount() { return Command::Run({"accounts"}) != "there is no account yet"; }
    void StirUpTrouble()
    {
        using enum Trouble;
        switch (Between(0, 16))
        {
        case 0: return Order({"offline"});
        case 1: return Order({"online"});
        case 2: return Order({"ads", OneOf({"fine", "late", "no-fill", "fail-to-show", "never-close", "never-start"})});
        case 3: return Order({"app-store", OneOf({"open", "closed"})});
        case 4: return Order({"approve"});
        case 5: return Note("the late answers come"), Servers::Release();
        case 6: return Calm();
        case 7: return PlayOnAFullDisk();
        case 8: return Order({"notifications", OneOf({"allow", "deny", "ask"})});
        case 9: return Order({"firebase-message", "Your friends miss you"});
        case 10: return HasAccount() ? Order({"gift", OneOf({"coin", "hammer", "piggybank_coin", "jellybundle"}), "2"}) : Calm();
        case 11: return Order({HasAccount() && OneIn(2) ? "expire" : "expire-ads"});
        case 12: return MeetMates();
        case 13: return Order({"team-event", OneOf({"start", "start", "end"})});
        default:
            const Trouble trouble = OneOf({Fail, Drop, Stall, Stall, LoseReply, CutOff, Garbage});
            const char* const service = OneOf({"/", "/", "/", "/account", "/cloud", "/band", "/bandchest", "/chat", "/leaderboard",
                                               "/ranking", "/common", "/users", "/gifts", "/purchase-record", "/database", "/log"});
            Note(fmt::format("{} has trouble {}", service, int(trouble)));
            Servers::Spoil(service, trouble, Between(1, 6));
        }
    }
    void MeetMates()
    {
        using Sandbox::Bands, Sandbox::People;
        const std::string team = HasAccount() ? Bands::TeamOf(Sandbox::Accounts::Named({}, 0)) : "";
        if (team.empty()) return Order({"end-chat"});
        const std::vector<std::string> members = Bands::Find(team)->members.value();
        const People::Person* mate = People::Find(members.at(size_t(Between(0, int(members.size()) - 1))));
        if (!mate) return Order({OneIn(4) ? "kick" : "apply"});
        if (OneIn(2)) Order({"mate", mate->name, "says", SomeWords()});
        else Order({"mate", mate->name, OneOf({"asks", "asks", "leaves"})});
    }
    void Calm()
    {
        Note("all trouble ends");
        for (const Sandbox::Words& words : {Sandbox::Words{"online"}, {"ads", "fine"}, {"app-store", "open"}}) Command::Run(words);
        Servers::Mend();
        Servers::Release();
        GameSpeed::Set(1); // a tester can stop the time
    }
    void PlayOnAFullDisk()
    {
        Note("the disk is full");
        signal(SIGXFSZ, SIG_IGN);
        rlimit limit{4096, RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &limit);
        for (int count = Between(3, 30); count > 0 && !Program::IsQuitting(); --count) MakeInput();
        limit.rlim_cur = RLIM_INFINITY;
        setrlimit(RLIMIT_FSIZE, &limit);
        Note("it has room again");
    }

    // ---- the proof

    static bool IsAtHome()
    {
        const bool isInTheLobby = LevelPage::Instance && LevelPage::Instance->IsEnterProcessEnd() && !SwitchSceneManager::OnLoading &&
                                  PopupUtility::IsNoPopup() && !Q7NModule::Core::IsScreenLocked();
        return (isInTheLobby || GameTest::IsPlayersTurn()) && GameTest::WithinReach().size() >= 3;
    }
    static std::string Whereabouts()
    {
        using namespace Q7NModule::Core;
        const auto popup = PopupUtility::CurrentPopup();
        const Node* const top = Pointers::Top(Screen::Size() / 2);
        return fmt::format("page {}, popup {}, {} on top, {} within reach, loading {}, entered {}, locks {} {}, touches {}",
                           NameOf(SwitchSceneManager::ShownPage()), popup ? popup->GetNode().Name() : "none", top ? top->Path() : "nothing",
                           GameTest::WithinReach().size(), bool(SwitchSceneManager::OnLoading),
                           LevelPage::Instance && LevelPage::Instance->IsEnterProcessEnd(), ScreenLock::IsLock(), ScreenMultiLock::IsLock(),
                           Pointers::IsEnabled());
    }
    void FindTheWayHome()
    {
        Calm();
        const std::deque<std::string> before = story;
        for (int tries = 0; tries < TriesForTheWayHome; ++tries)
        {
            if (IsAtHome() || Program::IsQuitting()) return;
            if (OneIn(3) && GameTest::DoAsTheHandShows()) continue;
            if (OneIn(6)) TapAt(Anywhere(), "anywhere");
            else if (OneIn(3) && GameTest::CanTap("Close")) GameTest::Tap("Close"); // or it goes from one player to the next for ever
            else TapAControl();
            GameTest::Step(20);
        }
        story = before;
        ADD_FAILURE() << "no tap leads on; " << Whereabouts();
    }

    std::mt19937 dice; // its own, so that it draws nothing from the game's
    std::deque<std::string> story;
    int inputs = 0;
    std::set<std::string> screens;
};

/// An answer that cannot be read, and a purchase that has to wait for the network, are reported by design; and the stand-ins for
/// servers and phone keep their own things on the same disk. Every other failure fails the test.
void OverlookTheNetworksFailures()
{
    static const auto judge = Reports::Failed;
    Reports::Failed = [](const std::exception_ptr& failure, const std::source_location& where)
    {
        const std::string report = Describe(failure, where);
        const auto says = [&](const char* text) { return report.find(text) != report.npos; };
        const bool isStandIns = says("world/sandbox: disk I/O error") || says("notifications.json");
        const bool isToldOfByAnEditor = says("File too large in ") && (says("Edit") || says("LevelFile::Save") || says("TakeScreenShot"));
        const bool isToldToATester = says("PanelRow::Buttons") && says("levels"); // those that he has typed are none
        if (!says("Encryptor::Decrypt") && !says("NetworkNotReachable") && !isStandIns && !isToldOfByAnEditor && !isToldToATester)
            judge(failure, where);
    };
}

int SettingOf(const char* name, int otherwise) { return std::getenv(name) ? std::stoi(std::getenv(name)) : otherwise; }

/// The parameter is the highest level that the player has cleared.
class MonkeyTest : public GameTest, public testing::WithParamInterface<int>
{
protected:
    /// Meanwhile the world has moved on. The player may take up another phone, also one on which somebody has got to another level,
    /// or tap a link.
    void StartElsewhere(std::mt19937& dice)
    {
        // clang-format off
        constexpr const char* news[] = {
            "language en", "language ko", "language ja", "language es", "country DE", "country KR", "tracking deny",
            "consent silent", "consent fine", "firebase missing", "firebase ok", "system ios", "system built",
            "people lively", "people quiet", "app-version 23.0801.00", "app-version 24.0404.00", "app-version 27.0201.00", "publish dataset/master 5", "message Sorry hammer 2"};
        // clang-format on
        const int phone = int(dice() % 8), cleared = int(dice() % 301);
        UsePhone(phone > 2 ? "phone" : phone > 0 ? "tablet" : fmt::format("phone of level {}", cleared));
        if (phone == 0) PrepareCleared(cleared);
        Prepare([words = std::istringstream(news[dice() % std::size(news)])]() mutable
        { Command::Run({std::istream_iterator<std::string>(words), {}}); });
        constexpr const char* links[] = {"", "", "?level=12&version=beta", "?level=7&version="};
        const bool isTester = dice() % 5 == 0;
        Prepare([isTester] { Command::Run({"user-level", std::to_string(isTester ? Vorteq::Profile::ENABLE_CHEAT : 1024)}); });
        const std::string link = links[dice() % 4];
        Sandbox::OpenByLink(link.empty() ? "" : "marzipanmeadow-deeplink://open" + link);
    }
};

TEST_P(MonkeyTest, MeetsNoFailureAndNoDeadEnd)
{
    TutorialManager::showing = TutorialManager::Showing::Once;
    OverlookTheNetworksFailures();
    OweDailyRewards();
    AllowOffers();
    AllowEvents();
    MiniGame::areOffered = true;
    std::mt19937 dice(unsigned(SettingOf("MONKEY_SEED", 1) * 1000 + GetParam()));
    // each with an offer or a question
    const DateTime seasons[] = {Ground::StartTime(), {2023, 8, 1}, {2024, 8, 13}, {2024, 10, 26}, {2024, 12, 13}, {2025, 2, 3}};
    Calendar::FollowFrames(seasons[dice() % std::size(seasons)]);
    if (GetParam() == 0) AskForConsent();
    else PrepareCleared(GetParam());
    Prepare([] { Command::Run({"team-event", "start"}); });

    std::set<std::string> screens;
    for (int left = SettingOf("MONKEY_INPUTS", 400); left > 0 && !HasFailure();)
    {
        const auto run = [seed = unsigned(dice()), count = std::min(left, 500 + int(dice() % 2500))]
        { return Monkey(seed).MakeInputs(count); };
        const Outing outing = dice() % 2 ? Play(run) : PlayAndKill(run);
        left -= outing.inputs;
        screens.insert(outing.screens.begin(), outing.screens.end());
        Pass(TimeSpan::FromMinutes(double(dice() % (dice() % 5 ? 2000 : 50000))));
        StartElsewhere(dice);
    }
    fmt::print("It has seen {} screens: {}\n", screens.size(), fmt::join(screens, ", "));
}

INSTANTIATE_TEST_SUITE_P(AfterLevel, MonkeyTest, testing::Values(0, 6, 24, 130, 297, 300), testing::PrintToStringParamName());

}
