/*
 * Turns the words of a command line into one job on levels: drawing, measuring, checking, or
 * moving figures to and from a sheet. main runs the earliest start stage, sets up the store as for
 * a new player, and only then hands the words to Run, which takes them off the front one by one.
 * Measuring commands get what is left as their levels, while export and import load the score and
 * difficulty tables first. Failures are thrown and end in main as one line on stderr and exit
 * status 1.
 */
#include "engine/core/Program.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "engine/store/TemporaryFolder.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/play/EditGameController.h"
#include "match3/play/ScoreTables.h"
#include "platform/asset_bundles/AssetBundleVersion.h"
#include "platform/datasets/DataSetManager.h"
#include "tools/authoring/LevelSheet.h"
#include "tools/levels/LevelBook.h"
#include "tools/levels/LevelMeasures.h"
#include "tools/levels/LevelSketch.h"

using namespace Engine;

using namespace Gildrake;
using Custom::LevelDownloadHelper;
using Q7NModule::AssetBundleManager::AssetBundleVersionHelper, Q7NModule::DataSetManager::DataSetManager;

static constexpr const char* Usage = R"(For those who make levels:

    levels book ASSETS                  makes the levels and their tables from ASSETS/levels/sketches/ (LevelBook.h)
    levels draw SKETCH LEVEL.json       turns a drawn level into the game's form (LevelSketch.h says how one draws)
    levels show LEVEL                   the other way round, to change a level, or to take one over from the editor
    levels moves PLAYS LEVELS           with how many moves a careful player wins how often, and how often a careless one then
    levels measure PLAYS LEVELS         the share of wins of a careful and of a careless player, and how the first one's plays went
    levels rates PLAYS LEVELS           how often the careful player wins when new pieces match less or more readily
    levels pieces PLAYS LEVELS          how many pieces of each colour the careful player hits in a level that he wins
    levels verify LEVELS                what the game's verifiers find, and levels that belong to no episode
    levels seeds [SET]                  records for each level a seed with which it is won, for the tests
    levels curve PLAYS                  draws the wins of all levels as assets/levels/curve.svg
    levels export FOLDER                figures of a folder of level files, as a new CSV sheet (LevelSheet.h)
    levels import FOLDER                gives them the moves that stand in the sheet Import.csv

LEVELS are pages of the book, as they are drawn now (7, 21-40, all), or files: sketches and levels' JSON. Those of events and mini games
begin with their SET: "levels measure 40 001_DAILY/001_SEASON 1-15". The plays are shared out to a process for each core;
"levels -j2 ..." takes only two.
)";

/// Episodes and difficulties come from the sources, in the way of a download: the build may not have packed any.
static void LoadTables()
{
    LoadScoreTables();
    const std::string set = DataSetManager::MasterSetName, bundle = LevelDownloadHelper::GetDatasetBundleName(set);
    DataSetManager::SetManualPostfix(set); // no phone is here to choose another one
    std::map<std::string, std::string> tables;
    for (const char* name : {"LevelsDifficulty.txt", "ThemeInfo.asset"})
        tables[LevelDownloadHelper::GetLevelDataRootDirectory(set) + "/" + name] = ReadFile(Folders::Assets() / "levels" / set / name);
    // This function holds the folder only until it returns, so the pack is both written and loaded
    // before that.
    const TemporaryFolder folder("levels");
    Folders::SetData(folder.Path);
    PackSource::Write(AssetBundleVersionHelper::GetCachePath(bundle), tables);
    // The greatest int, so that no other version number can exceed it.
    AssetBundleVersionHelper::SetUserVersion(bundle, std::numeric_limits<int>::max());
    Custom::LevelDifficultyHelper::Instance().LoadAllLevelsDifficulty();
}

static void Export(const std::string& folder)
{
    LoadTables();
    std::filesystem::path sheet;
    const Custom::SheetReport report = Custom::CustomLevelExporter::ExportToFile(std::filesystem::absolute(folder), sheet);
    // Printed before the report is looked at, so that one learns where the sheet is even when the
    // export was not whole.
    fmt::print("{}\n", sheet.string());
    if (!report.isWhole) throw std::runtime_error(report.text);
}

static void Import(const std::string& folder)
{
    LoadTables();
    const Custom::SheetReport report = Custom::CustomLevelImporter::ImportFromFile(std::filesystem::absolute(folder));
    // The report's text reaches the user either way: through main on stderr when something failed,
    // otherwise through the print below.
    if (!report.isWhole) throw std::runtime_error(report.text);
    fmt::print("{}\n", report.text);
}

/// The rules ask how far the player is. Here he is a new one, whoever has played on this machine; all processes share what was read.
static void BeANewPlayer()
{
    const TemporaryFolder folder("levels");
    Folders::SetData(folder.Path);
    // Called for its effect alone, while the data folder is the temporary one.
    Store::Main();
}

static void Run(std::vector<std::string> words)
{
    constexpr int TriesForASeed = 200;
    // Takes the next word off the front. It is copied before the erase, which would destroy it,
    // and a missing argument of whatever command ends in the same message.
    const auto take = [&]
    {
        if (words.empty()) throw std::runtime_error("something is missing; levels --help lists the commands");
        const std::string first = words.front();
        words.erase(words.begin());
        return first;
    };
    // "-j2" gives 2, as the first two characters are skipped. Without the option the number is 0.
    const int processes = !words.empty() && words[0].starts_with("-j") ? std::atoi(take().c_str() + 2) : 0;
    // Looks at the words only when it is called, and its argument is worked out before that: for
    // "measure 40 7", take has removed "measure" and takePlays "40", so only "7" is left as the
    // levels.
    const auto measures = [&](int plays) { return LevelMeasures(words, plays, processes); };
    const auto takePlays = [&] { return std::atoi(take().c_str()); };

    // From here on the words are what follows the command, and the sizes tested below count only
    // those. For seeds that is nothing, or a set, which is known by its slash.
    const std::string command = take();
    if (command == "draw" && words.size() == 2) WriteFile(words[1], LevelSketch::FileToJson(words[0]));
    else if (command == "book") fmt::print("{}\n", fmt::join(LevelBook::Print(take()), "\n"));
    else if (command == "show" && !words.empty()) measures(1).PrintSketches();
    else if (command == "moves") measures(takePlays()).PrintMoves();
    else if (command == "rates") measures(takePlays()).PrintRates();
    else if (command == "pieces") measures(takePlays()).PrintPieces();
    else if (command == "measure") measures(takePlays()).PrintWins();
    else if (command == "verify") measures(1).PrintFindings();
    else if (command == "seeds" && (words.empty() || words[0].find('/') != std::string::npos)) measures(TriesForASeed).RecordSeeds();
    else if (command == "curve" && words.size() == 1) measures(takePlays()).DrawCurve();
    else if (command == "export") Export(take());
    else if (command == "import") Import(take());
    else throw std::runtime_error("there is no such command; levels --help lists them");
}

int main(int argc, char** argv)
{
    // Help needs nothing of the game, so it is answered before the start stage runs. The comma
    // makes the exit status 0, since print returns nothing.
    if (argc < 2 || std::string_view(argv[1]) == "--help") return fmt::print("{}", Usage), 0;
    AtStart::Run(StartStage::Earliest); // the game plays with its own states
    int status = 0;
    try
    {
        BeANewPlayer();
        Run({argv + 1, argv + argc});
    }
    catch (const std::exception& failure)
    {
        fmt::print(stderr, "levels: {}\n", failure.what());
        status = 1;
    }
    // Stands after the catch, so that it runs after a failed command too.
    Engine::Program::Finish();
    return status;
}
