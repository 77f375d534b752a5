// For those who make levels:
//
//     levels book ASSETS                  makes the levels and their tables from ASSETS/levels/sketches/ (LevelBook.h)
//     levels draw SKETCH LEVEL.json       turns a drawn level into the game's form (LevelSketch.h says how one draws)
//     levels show LEVEL.json              the other way round, to change a level
//     levels moves PLAYS LEVEL.json …     with how many moves a careful player wins eight plays of ten, and how often a careless one then
//     levels measure PLAYS LEVEL.json …   the share of wins of a careful and of a careless player, and what moves and stars the first has
//                                         when he wins
//     levels rates PLAYS LEVEL.json …     how often the careful player wins when new pieces match less or more readily
#include "engine/core/Program.h"
#include "engine/store/Folders.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/play/EditGameController.h"
#include "tools/levels/LevelBook.h"
#include "tools/levels/LevelPlayer.h"
#include "tools/levels/LevelSketch.h"

using namespace Engine;

using namespace Gildrake;

static void Show(const std::string& file)
{
    auto level = New<EditGameController>(Custom::CustomGameInitializer::Initializer(), nullptr);
    JsonSerializer::JsonSerializationManager::Load(*level, ReadFile(file), file);
    fmt::print("{}", LevelSketch::Of(*level));
}

static void Measure(const LevelPlayer& player, int plays, std::span<char*> files)
{
    fmt::print("| level | careful | careless | moves left | stars |\n|---|---|---|---|---|\n");
    for (const char* file : files)
    {
        const std::string level = ReadFile(file);
        int won = 0, movesLeft = 0, stars = 0;
        for (int seed = 1; seed <= plays; ++seed)
        {
            const LevelPlayer::Result result = player.Play(level, LevelPlayer::Care::Careful, seed);
            if (!result.isWon) continue;
            ++won;
            movesLeft += result.movesLeft;
            stars += result.stars;
        }
        const float wins = float(std::max(won, 1));
        fmt::print("| {} | {} % | {} % | {:.1f} | {:.1f} |\n", std::filesystem::path(file).stem().string(), won * 100 / plays,
                   player.WinShare(level, LevelPlayer::Care::Careless, plays), float(movesLeft) / wins, float(stars) / wins);
        std::fflush(stdout);
    }
}

static void FindMoves(const LevelPlayer& player, int plays, std::span<char*> files)
{
    for (const char* file : files)
    {
        const std::vector<int> careful = player.MovesToWin(ReadFile(file), LevelPlayer::Care::Careful, plays);
        const std::vector<int> careless = player.MovesToWin(ReadFile(file), LevelPlayer::Care::Careless, plays);
        const int moves = careful[careful.size() * 8 / 10];
        const auto won = std::ranges::upper_bound(careless, moves) - careless.begin();
        fmt::print("{}: {} moves, {} %\n", std::filesystem::path(file).stem().string(), moves, won * 100 / plays);
        std::fflush(stdout);
    }
}

static void CompareRates(int plays, std::span<char*> files)
{
    constexpr int rates[] = {10, 25, 40, 55, 70};
    for (const char* file : files)
    {
        fmt::print("{}:", std::filesystem::path(file).stem().string());
        for (const int rate : rates)
        {
            const LevelPlayer player(Custom::CustomGameInitializer::Initializer(), rate);
            fmt::print("  {}: {} %", rate, player.WinShare(ReadFile(file), LevelPlayer::Care::Careful, plays));
        }
        fmt::print("\n");
        std::fflush(stdout);
    }
}

int main(int argc, char** argv)
{
    AtStart::Run(StartStage::Earliest); // the game plays with its own states
    const std::string command = argc > 2 ? argv[1] : "";
    bool isFine = false;
    Engine::Log::Sink = [](Engine::LogLevel level, std::string_view text)
    {
        if (level >= Engine::LogLevel::Warning) Engine::Log::ToStandardError(level, text);
    };
    Engine::Guard([&]
    {
        const LevelPlayer player(Custom::CustomGameInitializer::Initializer());
        if (command == "draw" && argc == 4) WriteFile(argv[3], LevelSketch::ToJson(ReadFile(argv[2])));
        else if (command == "book") fmt::print("{}\n", fmt::join(LevelBook::Print(argv[2]), "\n"));
        else if (command == "show") Show(argv[2]);
        else if (command == "moves" && argc > 3) FindMoves(player, std::atoi(argv[2]), std::span(argv + 3, argv + argc));
        else if (command == "rates" && argc > 3) CompareRates(std::atoi(argv[2]), std::span(argv + 3, argv + argc));
        else if (command == "measure" && argc > 3) Measure(player, std::atoi(argv[2]), std::span(argv + 3, argv + argc));
        else throw std::runtime_error("levels draw SKETCH LEVEL.json | show LEVEL.json | moves, rates or measure PLAYS LEVEL.json …");
        isFine = true;
    });
    Engine::Program::Finish();
    return isFine ? 0 : 1;
}
