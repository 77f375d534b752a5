/*
 * Measures a frame of a sample board together with its drawing, once at rest and once while pieces
 * fall. PlayedBoard makes the board from templates, starts the level and settles it in its
 * constructor, so both benchmarks begin at rest. Frame steps the program, collects what the camera
 * sees and paints it; ClearAll sets off a cascade, and Settle plays frames until the board stays
 * at rest.
 */
#include "engine/core/Program.h"
#include "engine/core/SmallBlocks.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Painter.h"
#include "foundation/logging/Debugger.h"
#include "tests/match3/view/SampleBoard.h"
#include "ui_framework/pools/Pool.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace Gildrake::View
{

REGISTER(SamplePieceView)
REGISTER(SampleTileView)
REGISTER(SampleBoardView)
REGISTER(SamplePlayer)

/// A board of 9 by 9 tiles that is played and drawn, all but the device's part.
class PlayedBoard
{
public:
    PlayedBoard()
    {
        Q7NPlatform::Diagnostics::Debugger::SetCurrentLogLevel(LogLevel::Warning);
        // Static, so the templates are read and the pools registered once, however many boards are
        // built.
        static const Ref<Node> molds = MakeMolds();
        board = molds->Find("SampleBoard")->Copy(world)->Get<SampleBoardView>();
        level = New<SampleLevel>(*game, *board, 1);
        board->Initialize(*level);
        level->LoadField(9, 9, 1000, 100000);
        board->GetNode().Get<SamplePlayer>()->level = level;
        level->StartGame();
        Settle();
    }
    ~PlayedBoard()
    {
        board->DestroySelf();
        level->DestroySelf();
        world->DestroyNow();
    }

    void Frame()
    {
        Program::Step();
        list.Collect(camera);
        painter.Clear({-5000, -5000, 10000, 10000}, 1); // all is seen
        painter.Paint(list);
    }
    bool IsAtRest() const { return level->GetCurrentStateIndex() == GameStateIndex::READY; }
    void Settle()
    {
        // A busy check sets the count back to 0, and the frame played after it counts as the
        // first, so 59 further checks in a row must find the board at rest.
        for (int rest = 0; rest < 60; ++rest)
        {
            if (!IsAtRest()) rest = 0;
            Frame();
        }
    }

    /// Every piece goes, and the board fills again.
    void ClearAll()
    {
        for (Tile* tile : level->Tiles())
            if (tile->Piece()) tile->Hit(*level, HitType::ABILITY, nullptr).Start();
        level->PushState(GameStateIndex::PLAY); // afterwards: on a board at rest it ends at once
    }

private:
    static Ref<Node> MakeMolds()
    {
        const Ref<Node> molds = Node::Create("Molds");
        molds->SetActive(false);
        for (const auto& [path, xml] : SampleTemplates())
        {
            // Keeps what follows the first slash: "a/Tile" gives "Tile". Without a slash, npos + 1
            // wraps to 0 and the whole path is the name.
            const std::string name = path.substr(path.find('/') + 1);
            const Ref<Node> mold = Template::Read(xml, name)->Make(molds);
            mold->SetName(name);
            Q7NModule::VQPool::Pool::RegisterPool(name, mold);
        }
        return molds;
    }

    Ref<Node> world = Node::Create("World");
    Camera& camera = world->Add<Camera>();
    Ref<ShownGame> game = New<ShownGame>();
    Weak<SampleBoardView> board;
    Ref<SampleLevel> level;
    DrawList list;
    Painter painter;
};

static void SettledBoardFrame(benchmark::State& state)
{
    PlayedBoard played;
    const long before = Allocations();
    for (auto _ : state) played.Frame();
    // The sum over all the frames, not per frame; what the constructor asked for is left out.
    state.counters["allocations"] = double(Allocations() - before);
}
BENCHMARK(SettledBoardFrame)->Unit(benchmark::kMicrosecond);

/// The average frame while the whole board falls, and the longest one.
static void CascadeFrame(benchmark::State& state)
{
    PlayedBoard played;
    double longest = 0;
    for (auto _ : state)
    {
        // ClearAll counts towards the average, but not towards the longest frame, whose clock
        // starts afterwards.
        if (played.IsAtRest()) played.ClearAll();
        const auto start = std::chrono::steady_clock::now();
        played.Frame();
        longest = std::max(longest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    state.counters["longest_ms"] = longest;
}
BENCHMARK(CascadeFrame)->Unit(benchmark::kMicrosecond);

}
