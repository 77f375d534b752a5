// For those who make levels:
//
//     levels draw SKETCH LEVEL.json       turns a drawn level into the game's form (LevelSketch.h says how one draws)
//     levels show LEVEL.json              the other way round, to change a level
//     levels measure PLAYS LEVEL.json …   the share of wins of a careful and of a careless player, and the moves that are left to the first
#include "engine/core/Program.h"
#include "engine/store/Folders.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/play/EditGameController.h"
#include "match3/play/ScoreTables.h"
#include "tools/levels/LevelPlayer.h"
#include "tools/levels/LevelSketch.h"

using namespace Gildrake;

static void Show(const std::string& file)
{
    auto level = New<EditGameController>(Custom::CustomGameInitializer::Initializer(), nullptr);
    JsonSerializer::JsonSerializationManager::Load(*level, ReadFile(file), file);
    fmt::print("{}", LevelSketch::Of(*level));
}

static void Measure(int plays, std::span<char*> files)
{
    const LevelPlayer player(Custom::CustomGameInitializer::Initializer());
    fmt::print("| level | careful | careless | moves left |\n|---|---|---|---|\n");
    for (const char* file : files)
    {
        const std::string level = ReadFile(file);
        int won = 0, movesLeft = 0;
        for (int seed = 1; seed <= plays; ++seed)
        {
            const LevelPlayer::Result result = player.Play(level, LevelPlayer::Care::Careful, seed);
            won += result.isWon;
            if (result.isWon) movesLeft += result.movesLeft;
        }
        fmt::print("| {} | {} % | {} % | {:.1f} |\n", std::filesystem::path(file).stem().string(), won * 100 / plays,
                   player.WinShare(level, LevelPlayer::Care::Careless, plays), won ? float(movesLeft) / float(won) : 0.0f);
        std::fflush(stdout);
    }
}

int main(int argc, char** argv)
{
    const std::string command = argc > 2 ? argv[1] : "";
    bool isFine = false;
    Engine::Guard([&]
    {
        EntityScoreManager::Load();
        if (command == "draw" && argc == 4) WriteFile(argv[3], LevelSketch::ToJson(ReadFile(argv[2])));
        else if (command == "show") Show(argv[2]);
        else if (command == "measure" && argc > 3) Measure(std::atoi(argv[2]), std::span(argv + 3, argv + argc));
        else throw std::runtime_error("levels draw SKETCH LEVEL.json | show LEVEL.json | measure PLAYS LEVEL.json …");
        isFine = true;
    });
    Engine::Program::Finish();
    return isFine ? 0 : 1;
}
