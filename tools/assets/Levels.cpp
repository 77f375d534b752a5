// For those who make levels:
//
//     levels book ASSETS                  makes the levels and their tables from ASSETS/levels/sketches/ (LevelBook.h)
//     levels draw SKETCH LEVEL.json       turns a drawn level into the game's form (LevelSketch.h says how one draws)
//     levels show LEVEL.json              the other way round, to change a level
//     levels moves PLAYS LEVELS           with how many moves a careful player wins how often, and how often a careless one then
//     levels measure PLAYS LEVELS         the share of wins of a careful and of a careless player, and how the first one's plays went
//     levels rates PLAYS LEVELS           how often the careful player wins when new pieces match less or more readily
//
// LEVELS are pages of the book, as they are drawn now (7, 21-40, all), or files: sketches and levels' JSON. The plays are shared out to a
// process for each core; `levels -j2 …` takes only two.
#include "engine/core/Program.h"
#include "engine/store/Folders.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/play/EditGameController.h"
#include "tools/levels/LevelBook.h"
#include "tools/levels/LevelMeasures.h"
#include "tools/levels/LevelSketch.h"

using namespace Engine;

using namespace Gildrake;

static void Show(const std::string& file)
{
    auto level = New<EditGameController>(Custom::CustomGameInitializer::Initializer(), nullptr);
    JsonSerializer::JsonSerializationManager::Load(*level, ReadFile(file), file);
    fmt::print("{}", LevelSketch::Of(*level));
}

int main(int argc, char** argv)
{
    AtStart::Run(StartStage::Earliest); // the game plays with its own states
    int processes = 0;
    if (argc > 1 && std::string_view(argv[1]).starts_with("-j"))
    {
        processes = std::atoi(argv[1] + 2);
        --argc, ++argv;
    }
    const std::string command = argc > 2 ? argv[1] : "";
    bool isFine = false;
    Engine::Log::Sink = [](Engine::LogLevel level, std::string_view text)
    {
        if (level >= Engine::LogLevel::Warning) Engine::Log::ToStandardError(level, text);
    };
    Engine::Guard([&]
    {
        const auto measures = [&] { return LevelMeasures({argv + 3, argv + argc}, std::atoi(argv[2]), processes); };
        if (command == "draw" && argc == 4) WriteFile(argv[3], LevelSketch::ToJson(ReadFile(argv[2])));
        else if (command == "book") fmt::print("{}\n", fmt::join(LevelBook::Print(argv[2]), "\n"));
        else if (command == "show") Show(argv[2]);
        else if (command == "moves" && argc > 3) measures().PrintMoves();
        else if (command == "rates" && argc > 3) measures().PrintRates();
        else if (command == "measure" && argc > 3) measures().PrintWins();
        else
            throw std::runtime_error(
                "levels book ASSETS | draw SKETCH LEVEL.json | show LEVEL.json | moves, rates or measure PLAYS LEVELS");
        isFine = true;
    });
    Engine::Program::Finish();
    return isFine ? 0 : 1;
}
