/*
 * Measures the game's play page on a board full of blockers: the frames of a cascade, copies of
 * the board and of the whole level, and saving. Each benchmark builds a PageOfBlockers, whose
 * constructor sets up the game around a temporary folder, and calls Enter, which steps the program
 * until the player's turn; if that does not come, the benchmark is skipped with an error. The
 * cascade enters the level anew in each iteration, while the others enter once and go on with the
 * same level. Where time is set by hand, it is the thread's CPU time.
 */
#include "engine/core/Program.h"
#include "engine/core/Random.h"
#include "engine/core/SmallBlocks.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Painter.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "foundation/logging/Debugger.h"
#include "foundation/logging/Q7NLogger.h"
#include "game/app/CustomPageController.h"
#include "game/app/LocalizationMediator.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/play/PlayPage.h"
#include "game/play/save/GameSaveManager.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/abilities/HitAbility.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/play/EditGameController.h"
#include "match3/play/ScoreTables.h"
#include "sandbox/Sandbox.h"
#include "tests/game/economy/Owning.h"
#include "tools/levels/LevelSketch.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"
#include "ui_framework/popups/PopupManager.h"

#include <benchmark/benchmark.h>

#include <numeric>

namespace Custom
{

using Q7NModule::Thimbrel::PageManager;

/// Nine by nine tiles with twelve kinds of blocker on three layers.
static constexpr const char* LevelOfBlockers = R"(moves 30
colors red yellow green blue purple
goal any 999
goal waffle
goal sugar
goal donut
W = waffle durability=5, sugar durability=2
D = donut durability=2, sugar durability=3
E = egg durability=3, sugar
K = cookie durability=3
I = piece, ice durability=2, sugar
G = piece, gum
M = piece, ice-cream durability=2
s = piece, sugar durability=3
j = piece, blueberry durability=2
O = oven
L = piece, color-lock color=red durability=20 size=2x2
+++++++++
?????????
?????????
I??K?K??I
?G?????G?
jjjD?Djjj
MMs???sMM
sssEsEsss
??sWsWs""
L?WWOWWC"
)";

/// The game's own play page with that level on it, and a data folder that goes with it.
class PageOfBlockers
{
public:
    PageOfBlockers()
    {
        Q7NPlatform::Diagnostics::Debugger::SetCurrentLogLevel(LogLevel::Warning);
        Q7NPlatform::Diagnostics::Q7NLogger::SetCurrentLogLevel(LogLevel::Warning);
        // The data folder and MARZIPAN_SANDBOX point into this page's own folder before
        // Sandbox::Install runs, so that it finds them already set.
        std::filesystem::create_directories(folder / "sandbox");
        Folders::SetData(folder / "phone");
        setenv("MARZIPAN_SANDBOX", (folder / "sandbox").c_str(), 1);
        Sandbox::Install();
        Screen::SetSize({720, 1280});
        Node::Create("Camera", world)->Add<Camera>();
        LocalizationMediator::Initialize();
        OpenWalletAndLives();
        LoadScoreTables();
        PageManager::SetController(New<CustomPageController>());
        Q7NModule::Thimbrel::PopupManager::SetPopupController(New<Q7NModule::Thimbrel::PopupInstantiateController>());
        TutorialManager::showing = TutorialManager::Showing::Never;
        // Seeded once for the page; Enter does not seed again.
        Random::SetSeed(1);
    }
    ~PageOfBlockers()
    {
        // The page goes first and gets three frames to wind up while the sandbox and the nodes
        // still stand. The folder goes last, because the data folder lies inside it.
        PageManager::Clear();
        Program::Steps(3);
        Sandbox::Remove();
        world->DestroyNow();
        std::filesystem::remove_all(folder);
    }

    /// Begins the level anew; false when it does not get to the player's turn.
    bool Enter()
    {
        // The sketch becomes JSON, the JSON fills an edited level, and that is saved to binary,
        // the form in which the page's parameter carries a level.
        const auto edited = New<EditGameController>(CustomGameInitializer::Initializer(), nullptr);
        edited->InitializeBeforeLoad();
        JsonSerializer::JsonSerializationManager::LoadWithoutInitialize(*edited, LevelSketch::ToJson(LevelOfBlockers));
        const auto param = New<PlayPageParam>();
        param->oneBasedLevelIndex = 7;
        param->levelBytes = FixedRecordSerializer::FixedRecordsSerializationManager::Save(*edited);
        // Clearing the old page and letting three frames pass keeps the loop below from taking a
        // board that is still at rest for the new one.
        PageManager::Clear();
        Program::Steps(3);
        PageManager::Change<PlayPage>(param);
        // The limit turns a level that never gets going into a false result instead of an endless
        // loop.
        for (int frame = 0; frame < 300'000 && !IsAtRest(); ++frame) Program::Step(); // many pass while a worker reads the level
        return IsAtRest();
    }

    Ptr<CustomPlayGameController> Level() const
    {
        // Null while there is no current page or one of another kind. IsAtRest checks for that;
        // HitAll does not, so it needs an Enter that succeeded.
        const auto* page = dynamic_cast<PlayPage*>(PageManager::CurrentPage().Get());
        return page ? page->Controller() : nullptr;
    }
    bool IsAtRest() const
    {
        // The state index alone does not count as rest: the screen must be unlocked too, and no
        // tile may be locked or hold a piece that is not READY. A tile without a piece is not busy
        // for that reason alone.
        const auto isBusy = [](const Tile* tile)
        { return tile->IsLocked() || tile->IsLockedDrop() || (tile->Piece() && tile->Piece()->GetMatchState() != MatchState::READY); };
        return Level() && Level()->IsStarted() && Level()->GetCurrentStateIndex() == GameStateIndex::READY &&
               !Q7NModule::Core::ScreenLock::IsLock() && std::ranges::none_of(Level()->Tiles(), isBusy);
    }

    /// As two rainbows do: every piece goes, every blocker loses a stage, and the board fills again.
    void HitAll()
    {
        for (Tile* tile : Level()->Tiles()) tile->Hit(*Level(), HitType::ABILITY, New<HitOneTileAbility>(false, HitType::ABILITY)).Start();
        Level()->PushState(GameStateIndex::PLAY); // afterwards: on a board at rest it ends at once
    }

private:
    // The process id keeps two runs at the same time apart. Pages within one process share the
    // path, so one must be destroyed before the next is made.
    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("marzipan-bench-{}", getpid());
    Ref<Node> world = Node::Create("World");
};

// Counts only what the calling thread computes, not its sleep or the work of other threads. 2
// seconds and 500,000 nanoseconds give 2000.5.
static double ThreadMilliseconds()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

/// The average frame from a hit on every tile until the board rests; with the argument 1, up to the vertices that the device would draw.
static void CascadeFrameAmongBlockers(benchmark::State& state)
{
    constexpr int QuietFrames = 20; // the board seems to rest between two waves too
    PageOfBlockers page;
    DrawList list;
    Painter painter;
    std::vector<double> frames;
    for (auto _ : state)
    {
        if (!page.Enter()) return state.SkipWithError("the level does not begin");
        std::vector<double> cascade;
        // Counts frames in a row that end at rest; a single busy one sets it back to 0, and the
        // cascade is over at twenty.
        for (int quiet = 0; quiet < QuietFrames; quiet = page.IsAtRest() ? quiet + 1 : 0)
        {
            if (cascade.size() > 3000) return state.SkipWithError("the board hangs");
            const double start = ThreadMilliseconds();
            // Inside the timed part, so the first entry holds the cost of all the hits together
            // with the first step.
            if (cascade.empty()) page.HitAll();
            Program::Step();
            if (state.range(0))
            {
                list.Collect(*Camera::Main());
                painter.Clear({-5000, -5000, 10000, 10000}, 1); // all is seen
                painter.Paint(list);
            }
            cascade.push_back(ThreadMilliseconds() - start);
        }
        // Cuts off the quiet tail but keeps its first frame, the one in which the board came to
        // rest: of 120 recorded frames 101 stay. The loop records at least twenty, so one is left
        // at the least.
        cascade.resize(cascade.size() - QuietFrames + 1);
        // The average is in milliseconds and the library wants seconds: 100 frames that took 250
        // ms give 2.5 ms, handed over as 0.0025.
        state.SetIterationTime(std::reduce(cascade.begin(), cascade.end()) / double(cascade.size()) / 1000);
        state.counters["hit_frame_ms"] = cascade.front(); // of the last cascade, when the pools are full
        frames.insert(frames.end(), cascade.begin(), cascade.end());
    }
    std::ranges::sort(frames);
    state.counters["frames"] = double(frames.size()) / double(state.iterations());
    // Needs the sorting above. With 1000 frames this is frames[950] and the next one frames[990];
    // the index stays below the size as long as there is a frame.
    state.counters["p95_ms"] = frames[frames.size() * 95 / 100];
    state.counters["p99_ms"] = frames[frames.size() * 99 / 100];
    state.counters["longest_ms"] = frames.back();
}
BENCHMARK(CascadeFrameAmongBlockers)->Arg(0)->Arg(1)->Iterations(20)->UseManualTime()->Unit(benchmark::kMicrosecond);

/// Onto the last copy, which goes.
static void CopyBoardOfBlockers(benchmark::State& state)
{
    PageOfBlockers page;
    if (!page.Enter()) return state.SkipWithError("the level does not begin");
    const Ptr<CustomPlayGameController> level = page.Level();
    const Ref<IPlayGameController> copy = level->Clone();
    for (auto _ : state) copy->GetBoard().CopyFrom(level->GetBoard(), *copy);
}
BENCHMARK(CopyBoardOfBlockers)->Iterations(20000)->Unit(benchmark::kMicrosecond);

/// With its goals, settings and states.
static void CopyLevelOfBlockers(benchmark::State& state)
{
    PageOfBlockers page;
    if (!page.Enter()) return state.SkipWithError("the level does not begin");
    const Ptr<CustomPlayGameController> level = page.Level();
    // The count is for the whole program, so it is read only after the level has begun; the
    // difference divided by the iterations is what one Clone asks for.
    const long before = Allocations();
    for (auto _ : state) benchmark::DoNotOptimize(level->Clone());
    state.counters["allocations"] = double(Allocations() - before) / double(state.iterations());
}
BENCHMARK(CopyLevelOfBlockers)->Iterations(20000)->Unit(benchmark::kMicrosecond);

/// One capture into the player's store; with the argument 1 also the write to its file at the end of that frame.
static void SaveLevelOfBlockers(benchmark::State& state)
{
    PageOfBlockers page;
    if (!page.Enter()) return state.SkipWithError("the level does not begin");
    const Ptr<CustomPlayGameController> level = page.Level();
    const auto stored = [] { return Store::Main().GetString(GameSave::GameSaveManager::SaveKey); };
    std::vector<double> times;
    for (auto _ : state)
    {
        const std::string before = stored();
        // Switches between 20 and 21, so each capture differs from the one before.
        level->SetAllowedMove(level->AllowedMove() == 20 ? 21 : 20); // what has not changed is not written
        const double start = ThreadMilliseconds();
        GameSave::GameSaveManager::Current()->Serialize(*level);
        if (state.range(0)) Store::SaveMain();
        times.push_back(ThreadMilliseconds() - start);
        state.SetIterationTime(times.back() / 1000);
        // Checked after the time is taken, and for both arguments: the capture alone must already
        // change what the store returns, before any write to the file.
        if (stored() == before) return state.SkipWithError("nothing was saved");
    }
    std::ranges::sort(times);
    // With the 1000 iterations set below this is times[990], and the longest is times[999].
    state.counters["p99_ms"] = times[times.size() * 99 / 100];
    state.counters["longest_ms"] = times.back();
    state.counters["bytes"] = double(stored().size());
}
BENCHMARK(SaveLevelOfBlockers)->Arg(0)->Arg(1)->Iterations(1000)->UseManualTime()->Unit(benchmark::kMicrosecond);

}
