/*
 * Starts the game in forked processes and plays it frame by frame. What a test chooses beforehand,
 * such as the events, the offers or the length of the road, lies in static variables that the fork
 * copies, so it must be set before the start, and what a script changes in them is lost with its
 * process. The saved world on disk is what one start leaves to the next. In a script, the waits
 * advance frames through Step until a condition holds, and taps look up nodes by path and go
 * through the input as a finger's would.
 */
#include "tests/GameTest.h"

#include "app/Startup.h"
#include "engine/core/Program.h"
#include "engine/core/Random.h"
#include "engine/core/Threads.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Window.h"
#include "engine/input/Input.h"
#include "engine/interface/Button.h"
#include "engine/scene/Scene.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "engine/text/Text.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/economy/daily_reward/DailyRewardMediator.h"
#include "game/events/common/SeasonRecord.h"
#include "game/flow/tutorial/TutorialPopup.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/Lobby.h"
#include "game/play/PlayPage.h"
#include "game/ui/PopupUtility.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/play/IInteraction.h"
#include "match3/play/PlayEvents.h"
#include "match3/play/PlayGameState.h"
#include "match3/view/PlayGameView.h"
#include "match3/view/TileView.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"
#include "sandbox/ClearedLevels.h"
#include "sandbox/Command.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"
#include "tests/Finger.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

using namespace Engine;
namespace fs = std::filesystem;

namespace
{

// A minute of game time at sixty frames a second.
constexpr int Patience = 60 * 60; // frames

// Raised in the test before each fork, so the child sees its own number. It is 0 in a GameProcess
// that was made without Start.
int launchCount = 0;
bool asksForConsent = false;
std::function<void()> afterEachFrame;
std::mutex consoleMutex;
std::string console;

/// Keeps all lines.
void ListenToConsole()
{
    Log::Sink = [](LogLevel level, std::string_view text)
    {
        const std::lock_guard lock(consoleMutex);
        console.append(text).push_back('\n');
        Log::ToStandardError(level, text);
    };
}

// Gives the agreement to the terms in advance, and the consent to targeted ads where the country
// calls for it, unless AskForConsent was called before the start.
const AtStart agreesBeforehand(StartStage::BeforeSplash, []
{
    if (!GameProcess::IsInside() || launchCount == 0 || asksForConsent) return;
    Store::Main().SetString(NameOf(Vorteq::CONSENT::TOS_Agreed), "yes");
    if (Vorteq::Platform::IsNeedTargetingAdsAgree(Sandbox::Settings::Country())) Sandbox::Settings::Set("consent", "obtained");
}, -1);

/// Without the pause that the window sends before it closes. A script that needs it ends with Scenes::Pause(true).
void QuitGame()
{
    Startup::End();
#if __has_feature(address_sanitizer)
    // Checked by hand because the process leaves through _exit, which skips the check at exit. It
    // comes after Startup::End so that what the game frees there is not counted.
    EXPECT_EQ(__lsan_do_recoverable_leak_check(), 0) << "the game leaks";
#endif
}

// Each part of the path may lie at any depth below the one before: "A/B" finds a B that is a
// grandchild of A. An inactive node hides all that is below it. The search goes on below a match
// too, so nested nodes of the same name are found, the outer one first.
void CollectNamed(const Node& node, std::string_view path, std::vector<Node*>& found)
{
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (const Ref<Node>& owned : node.Children())
    {
        Node* const child = owned.Get();
        if (!child->IsActive()) continue;
        if (child->Name() != first) CollectNamed(*child, path, found);
        else if (slash != path.npos) CollectNamed(*child, path.substr(slash + 1), found);
        else
        {
            found.push_back(child);
            CollectNamed(*child, path, found);
        }
    }
}

std::vector<Node*> AllNamed(std::string_view path)
{
    std::vector<Node*> found;
    CollectNamed(Scenes::Kept().Root(), path, found);
    // The kept scene has been searched already; a second pass would list its nodes twice.
    for (const Ref<Scene>& scene : Scenes::All())
        if (scene.Get() != &Scenes::Kept()) CollectNamed(scene->Root(), path, found);
    return found;
}

// Asks what a touch at the middle of the node would hit, and climbs from there to the root. The
// node is within reach if it or the control it belongs to is on that way, so anything in front
// that takes the touch makes this false.
bool IsWithinReach(const Node& node)
{
    const Control* const control = node.GetAbove<Control>();
    if (!Pointers::IsEnabled() || !Camera::Main() || (control && !control->IsInteractable())) return false;
    for (const Node* touched = Pointers::Top(GameTest::OnScreen(node)); touched; touched = touched->Parent())
        if (touched == &node || (control && touched == &control->GetNode())) return true;
    return false;
}

Node* Reachable(std::string_view name)
{
    const std::vector<Node*> named = AllNamed(name);
    // Takes the first that can be touched, not the first of the name, so a covered namesake does
    // not get in the way.
    const auto found = std::ranges::find_if(named, [](const Node* node) { return IsWithinReach(*node); });
    return found == named.end() ? nullptr : *found;
}

std::string WhatCanBeTapped()
{
    std::string paths;
    for (const Node* control : GameTest::WithinReach()) paths += "\n    " + control->Path();
    return paths.empty() ? " nothing" : paths;
}

// The condition is checked before each step, so one that already holds costs no frame. On failure
// the picture is taken before the throw, while the frame in question still stands;
// GameProcess::Run turns the exception into a failure of the test.
void Await(const std::function<bool()>& condition, std::string_view what, const std::source_location& where)
{
    for (int frame = 0; frame < Patience; ++frame)
    {
        if (condition()) return;
        GameTest::Step();
    }
    const std::string picture = fmt::format("failed_{}", testing::UnitTest::GetInstance()->current_test_info()->name());
    GameTest::Shoot(picture);
    throw std::runtime_error(fmt::format("{}:{}: waited in vain for {}; see build/pictures/{}.png. Within reach:{}", where.file_name(),
                                         where.line(), what, picture, WhatCanBeTapped()));
}

Ptr<Custom::PlayPage> ThePlayPage() { return Q7NModule::Thimbrel::PageManager::CurrentPage().As<Custom::PlayPage>(); }

/// What SQLite makes anew from its other files.
bool IsScratchFile(const fs::path& file) { return file.string().ends_with("-shm") || file.parent_path().filename() == "reports"; }

/// Differs when something was written.
std::string StateOfTheDisk()
{
    std::string state = std::to_string(Store::Main().SaveCount());
    std::error_code gone;
    // The queries report into gone instead of throwing, since a file may vanish between being
    // listed and being looked at.
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(Ground::World()))
        if (entry.is_regular_file(gone) && !IsScratchFile(entry))
            state += fmt::format("{} {} {}", entry.path().native(), entry.file_size(gone),
                                 entry.last_write_time(gone).time_since_epoch().count());
    return state;
}

void CopyWorld(const fs::path& to)
{
    fs::create_directories(to);
    // The iterator gives a folder before its contents, so the copy of the folder is there when its
    // files arrive.
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(Ground::World()))
    {
        const fs::path copy = to / entry.path().lexically_relative(Ground::World());
        if (entry.is_directory()) fs::create_directory(copy);
        else if (!IsScratchFile(entry)) fs::copy_file(entry, copy);
    }
}

void TurnCalendarTo(DateTime moment)
{
    // Both are read before FollowFrames sets the calendar anew, and put back after it.
    const TimeSpan shift = Calendar::Shift(), zone = Calendar::ZoneAt(moment);
    Calendar::FollowFrames(moment);
    Calendar::SetShift(shift);
    Calendar::SetZone(zone);
}

}

// ---- in the test

static std::optional<std::set<std::string>> allowedEvents{std::in_place};

GameProcess GameTest::Start(Kind kind, const std::function<std::string()>& script)
{
    ++launchCount;
    // Capturing by reference is sound here because the child runs the whole script inside the
    // constructor and never returns from it.
    return GameProcess([&]
    {
        Random::SetSeed(Ground::Seed + uint64_t(launchCount));
        Screen::SetSize({720, 1280});
        ListenToConsole();
        SeasonRecord::OnlyEvents = allowedEvents;
        // Prepare installs the sandbox without beginning the game, for scripts that only arrange
        // the saved state. Of the kinds, Prepare and Play end in order below; PlayAndKill skips
        // Startup::End, so the disk stays as the last frame left it.
        if (kind == Kind::Prepare) Sandbox::Install();
        else Startup::Begin();
        for (const auto& [name, value] :
             {std::pair("notifications", "allow"), std::pair("people", "quiet")}) // unless a test says otherwise
            if (Sandbox::Settings::Get(name).empty()) Sandbox::Settings::Set(name, value);
        const std::string answer = script();
        if (kind == Kind::Prepare) Startup::End();
        if (kind == Kind::Play && !HasFatalFailure()) QuitGame();
        return answer;
    });
}

std::string GameTest::RunToItsEnd(Kind kind, const std::function<std::string()>& script)
{
    // A yield has no meaning here, so the script is simply sent on until it ends.
    GameProcess game = Start(kind, script);
    while (!game.HasEnded()) game.GoOn();
    return game.Answer();
}

// False if the script ends first. If it yields instead, the result is false as well, and the
// destructor kills the process.
bool GameTest::PlayUntilKilled(const Script& script) { return PlayMeanwhile(script).WasKilled(); }

GameProcess GameTest::PlayMeanwhile(const Script& script)
{
    return Start(Kind::Play, [&] { return script(), std::string(); });
}

/// For a player who is further than the levels that there are: the last episode goes on for as long as it takes.
static int roadLength = 0;
static void LengthenTheRoad()
{
    Custom::ThemeInfo* const road = roadLength > 0 ? Custom::LevelDownloadHelper::LoadThemeInfo() : nullptr;
    // Whole episodes are added, so MaxLevel may end up above roadLength. A road that is long
    // enough is left alone.
    if (!road || road->MaxLevel >= roadLength) return;
    while (road->CalculateMaxLevel() < roadLength) road->DrawInfos.push_back(road->DrawInfos.back());
    road->MaxLevel = road->CalculateMaxLevel();
}
static const ListEntry lengthensTheRoad(Director::Modules, Director::Module::ServerTime, LengthenTheRoad);

static bool isOwedDailyRewards = false;
// Marks today's reward as received before the lobby is set up, unless the test has called
// OweDailyRewards.
static const ListEntry hasHadTheDailyReward(Lobby::BeforeSetup, 9000, []
{
    if (!isOwedDailyRewards && DailyRewardMediator::CanGetReward()) DailyRewardHelper::SetReceivedToday();
});

void GameTest::OweDailyRewards() { isOwedDailyRewards = true; }

static bool areOffersAllowed = false;
static void HaveSeenAllOffers()
{
    if (!areOffersAllowed) Sandbox::HaveSeenAllOffers();
}
static const ListEntry seesOffersInTheLobby(Lobby::BeforeSetup, 9001, HaveSeenAllOffers);
// Repeated when a level starts and when it ends, not just in the lobby, so that offers which have
// come up since are marked as well.
static const ListEntry seesOffersInALevel(Custom::LevelRecords::Started, 9001, [](const auto&, auto&) { HaveSeenAllOffers(); });
static const ListEntry seesOffersAfterALevel(Custom::LevelRecords::Ended, Custom::LevelRecords::Phase::Reports,
                                             [](const auto&, auto) { HaveSeenAllOffers(); });

void GameTest::AllowOffers() { areOffersAllowed = true; }

/// A start and a purchase ask the server for the level anew.
void GameTest::BecomeTester()
{
    // The flag is joined to the level by its bits, so the level itself is kept. The command tells
    // the sandbox, the setter the running game.
    const int level = Vorteq::Profile::ENABLE_CHEAT | Vorteq::Profile::UserLv();
    Sandbox::Command::Run({"user-level", std::to_string(level)});
    Vorteq::Profile::SetUserLv(level);
}

void GameTest::AllowEvents(const std::set<std::string>& names)
{
    // No names means no list at all, which differs from the empty list that a test begins with.
    if (names.empty()) allowedEvents.reset();
    else allowedEvents = names;
}

void GameTest::PrepareCleared(int level)
{
    // Set in the test and not in the script, so that later games inherit it and lengthen their
    // road too. It never shrinks, so an earlier, longer road stays.
    roadLength = std::max(roadLength, level);
    Prepare([level]
    {
        LengthenTheRoad();
        Sandbox::BeginCleared(level);
    });
}

void GameTest::PrepareAllCleared()
{
    // Two processes, one after the other: the first only reads the number of the last level, the
    // second clears up to it.
    PrepareCleared(Prepare([] { return LevelEpisodeData::ThemeInfo().DrawInfos.back().LastLevel(); }));
}

// Plays the script once and copies the world whenever the disk has changed, then runs the check on
// each copy as if the game had been killed at that moment. Returns how many moments there were.
int GameTest::KillAtAnyFrame(const Script& script, const Script& check)
{
    GameProcess game = Start(Kind::PlayAndKill, [&]
    {
        afterEachFrame = [last = std::string()]() mutable
        {
            // Yields only if the state differs from the last one, which it replaces in the same
            // step: states A, A, B yield at the first A and at B. As last begins empty, the call
            // before the script yields too, and moment 0 is the world before the script.
            if (const std::string state = StateOfTheDisk(); state != std::exchange(last, state)) Yield();
        };
        afterEachFrame();
        script();
        return std::string();
    });
    std::vector<DateTime> moments;
    const auto copyOf = [](size_t moment) { return Ground::Folder() / fmt::format("moment{}", moment); };
    for (; !game.HasEnded(); game.GoOn())
    {
        CopyWorld(copyOf(moments.size()));
        moments.push_back(Calendar::TrueUtcNow());
    }
    for (size_t i = 0; i < moments.size(); ++i)
    {
        SCOPED_TRACE(fmt::format("killed in frame {:.0f}", (moments[i] - moments[0]).TotalSeconds() / Program::StepLength));
        fs::remove_all(Ground::World());
        fs::rename(copyOf(i), Ground::World());
        // Without this the check would run at the time when the script ended, later than the files
        // it finds.
        TurnCalendarTo(moments[i]);
        PlayAndKill(check);
    }
    return int(moments.size());
}

void GameTest::AskForConsent() { asksForConsent = true; }

void GameTest::UsePhone(std::string_view name) { Folders::SetData(Ground::World() / name); }

void GameTest::Pass(TimeSpan span)
{
    // In the test no game is running, so only the calendar moves. In a script the game is paused
    // first and resumed after, so that it meets the gap as time spent in the background.
    if (!GameProcess::IsInside()) return Calendar::Pass(span);
    Scenes::Pause(true);
    Calendar::Pass(span);
    Scenes::Pause(false);
    Step();
}

// ---- in a script

void GameTest::Step(int frames)
{
    if (!GameProcess::IsInside()) throw std::logic_error("frames pass only in a script");
    while (frames-- > 0)
    {
        // Work on other threads is finished before the frame begins, so its results arrive in the
        // same frame on a slow machine as on a fast one.
        Threads::WaitUntilIdle();
        Program::Step();
        if (afterEachFrame) afterEachFrame();
    }
}

void GameTest::AfterEachFrame(Script look) { afterEachFrame = std::move(look); }

void GameTest::WaitUntil(const std::function<bool()>& condition, Place where) { Await(condition, "a condition", where); }

Ptr<Node> GameTest::Find(std::string_view name)
{
    const std::vector<Node*> named = AllNamed(name);
    return named.empty() ? nullptr : named.front();
}

Node& GameTest::WaitFor(std::string_view name, Place where)
{
    Await([&] { return IsShown(name); }, name, where);
    // No frame passes between the last check and this lookup, so the node is still there.
    return *Find(name);
}

void GameTest::WaitUntilGone(std::string_view name, Place where)
{
    Await([&] { return !IsShown(name); }, fmt::format("{} to go", name), where);
}

std::string GameTest::TextOf(std::string_view name, Place where)
{
    std::vector<std::string> texts;
    for (const Text* text : WaitFor(name, where).GetAllBelow<Text>()) texts.push_back(text->GetText());
    return fmt::format("{}", fmt::join(texts, "|"));
}

Vector2 GameTest::OnScreen(const Node& node)
{
    const Canvas* const canvas = node.GetAbove<Canvas>();
    return (canvas ? canvas->GetCamera() : Camera::Main())->WorldToScreen(node.ToWorld(node.LocalRect().Center()));
}

Vector2 GameTest::OnScreen(const Gildrake::Tile& tile)
{
    return Camera::Main()->WorldToScreen(ThePlayPage()->GameView().GetTileView(tile)->GetNode().Position());
}

bool GameTest::CanTap(std::string_view name) { return Reachable(name); }

std::vector<Node*> GameTest::WithinReach()
{
    std::vector<Node*> found;
    std::vector<Ref<Scene>> scenes = Scenes::All();
    // The kept scene is added only if the list lacks it, so that no control is listed twice.
    if (std::ranges::find(scenes, &Scenes::Kept(), &Ref<Scene>::Get) == scenes.end()) scenes.emplace_back(&Scenes::Kept());
    for (const Ref<Scene>& scene : scenes)
        for (Control* control : scene->Root().GetAllBelow<Control>())
            if (IsWithinReach(control->GetNode())) found.push_back(&control->GetNode());
    return found;
}

void GameTest::Tap(std::string_view name, Place where)
{
    Await([&] { return CanTap(name); }, fmt::format("{} to be within reach", name), where);
    // Held weakly, because the press may destroy the node. If it lives, the finger lifts where the
    // node is now, even if it has moved; if not, where it was pressed.
    const Weak<Node> node = Reachable(name);
    const Vector2 pressed = OnScreen(*node);
    Input::Press(pressed);
    Step();
    Input::Release(node ? OnScreen(*node) : pressed);
    Step(2);
}

void GameTest::TapAt(Vector2 screen) { Finger::Tap(screen, Step); }
void GameTest::Drag(Vector2 from, Vector2 to, int frames) { Finger::Drag(from, to, frames, Step); }

void GameTest::PressBack()
{
    Finger::PressBack(Step);
    Step();
}

void GameTest::WaitForPage(Place where)
{
    Await([] { return SwitchSceneManager::SwitchSceneCount > 0 && !SwitchSceneManager::OnLoading; }, "a page", where);
    // An open popup ends the wait even while the lobby is still entering, so that the script can
    // answer it.
    const auto isBusyUnseen = []
    { return LevelPage::Instance && !LevelPage::Instance->IsEnterProcessEnd() && !PopupUtility::CurrentPopup(); };
    WaitUntil([&] { return !isBusyUnseen(); }, where);
}

void GameTest::GoToLobby(Place where)
{
    WaitForPage(where);
    if (SwitchSceneManager::CurrentPage != PageType::Level) SwitchSceneManager::SwitchPage(PageType::Level);
    WaitForPage(where);
}

void GameTest::WaitForLobby(Place where)
{
    // Unlike WaitForPage, this does not stop for a popup: the entry must have run to its end.
    WaitUntil([] { return LevelPage::Instance && LevelPage::Instance->IsEnterProcessEnd() && !SwitchSceneManager::OnLoading; }, where);
}

void GameTest::EnterLevel(int level, Place where)
{
    WaitForPage(where);
    Custom::PlayerInfo::SetHighestEnter(level);
    SwitchSceneManager::SwitchPage<Custom::PlayPage>(Custom::PlayPageParam::OfLevel(level));
    WaitForPage(where);
}

bool GameTest::IsPlayersTurn() { return ThePlayPage() && ThePlayPage()->IsPlayersTurn(); }

// Follows the tutorial's hand and returns false if there is none to follow. One popup shows a
// finger of its own, which is tapped; otherwise the current step names a cell and a kind of
// movement.
bool GameTest::DoAsTheHandShows()
{
    if (const Ptr<Node> hand = Find("Match3DPlayTutorialPopup/Finger")) return TapAt(OnScreen(*hand)), true;
    const TutorialInfo* const step = TutorialPopup::GetCurrentTutorialInfo();
    if (!step || !step->tutorialAnimInfo || !step->tutorialAnimInfo->cell || !ThePlayPage() || !ThePlayPage()->Controller()) return false;
    const TutorialCell from = *step->tutorialAnimInfo->cell;
    const TutorialCell ways[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}, {0, 0}};
    // The kind of movement is the index, so the order of ways must match that of the enum. Kind 2
    // at cell (3, 4) drags to (2, 4); kinds from 4 up give {0, 0}, a touch that stays in place.
    const TutorialCell by = ways[std::min(size_t(step->tutorialAnimInfo->animType), std::size(ways) - 1)];
    const auto placeOf = [](int x, int y) { return OnScreen(*ThePlayPage()->Controller()->GetTile(x, y)); };
    Drag(placeOf(from.x, from.y), placeOf(from.x + by.x, from.y + by.y), 1);
    Step(2);
    return true;
}

void GameTest::WaitForTurn(Place where) { Await(IsPlayersTurn, "the player's turn", where); }

void GameTest::MakeMove(Place where)
{
    WaitForTurn(where);
    const Ref<Gildrake::IInteraction> best = ThePlayPage()->Controller()->GetBestInteraction();
    // From the first tile of the move to the last, in a single step. If both are the same tile,
    // this is a tap.
    Drag(OnScreen(*best->InputTiles().front()), OnScreen(*best->InputTiles().back()), 1);
}

void GameTest::WinLevel(Place where)
{
    WaitForTurn(where);
    ThePlayPage()->ClearGame();
}

void GameTest::LoseLevel(Place where)
{
    WaitForTurn(where);
    ThePlayPage()->FailGame();
}

void GameTest::Collect(Gildrake::ColorIndex color, int count, Place where)
{
    using namespace Gildrake;
    WaitForTurn(where);
    const Ref<Custom::CustomPlayGameController> level = ThePlayPage()->Controller();
    const auto piece = New<NormalPiece>(color);
    level->PushState(PlayParam{}); // in which matches are made
    // Reports hits without touching the board: each names the middle tile, index 40 of 81, and a
    // piece made only for this. Whoever listens for hits counts them as matches of that colour.
    for (int i = 0; i < count; ++i)
        level->GetSubjectManager().Send(&IPlayGameHitEvent::OnHit, *level, *level->Tiles()[level->Tiles().size() / 2], *piece,
                                        HitType::MATCH, nullptr);
}

bool GameTest::WasLogged(std::string_view text)
{
    // Other threads may be logging meanwhile. The search covers everything since the game's start,
    // not only what is new.
    const std::lock_guard lock(consoleMutex);
    return console.find(text) != console.npos;
}

void GameTest::Shoot(const std::string& name)
{
    const fs::path folder = fs::absolute("build/pictures"), own = folder / fmt::format("{}.{}.png", name, getpid());
    Window::Save(own);
    fs::rename(own, folder / (name + ".png")); // tests that run side by side may take the same picture
}
