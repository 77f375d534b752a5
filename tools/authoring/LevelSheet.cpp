/*
 * Carries figures from a folder of levels into a spreadsheet and the moves back from it, either
 * online through tasks or by CSV files. The export loads the levels one after the other into a
 * single board, makes a row of each and brings all rows to one width before it writes anything.
 * The import checks the sheet first and then changes level by level, so a wrong sheet changes
 * nothing, while a level that fails leaves those before it changed. SheetTrouble ends a run
 * without a result; a run that merely stopped early says so in its SheetReport. Both directions
 * rely on level n standing in row n + 1, below the titles.
 */
#include "tools/authoring/LevelSheet.h"

#include "engine/core/DateTime.h"
#include "engine/core/Words.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "foundation/config/Configuration.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/abilities/FlyAwayAbility.h"
#include "match3/abilities/RainbowPiece.h"
#include "match3/abilities/SpecialPiece.h"
#include "match3/blockers/PlainBlockers.h"
#include "match3/blockers/RemovalBlockers.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/gimmicks/Locks.h"
#include "match3/gimmicks/Portals.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/NormalPieceGlobalSetting.h"
#include "match3/model/WallsAndDummies.h"
#include "match3/play/Mission.h"
#include "tools/editor/LevelFile.h"
#include "tools/makers/SheetManager.h"

namespace Custom
{

using JsonSerializer::JsonSerializationManager;
using Q7NModule::Core::CsvFileReader, Q7NModule::Core::CsvRow;
using Q7NModule::GoogleSpreadSheet::GoogleSheetManager;
using ModuleSettings = Q7NModule::ConfigurationSystem::Configuration;

// In the order in which ReadLevel, ReadBoard and ReadMission add their cells. The rows go on
// beyond these titles; ReadFigures fills the header up with empty cells.
static constexpr std::array SheetHeader{"Index", "Theme", "Index in theme", "Difficulty", "width", "height", "Allowed Moves", "Mission"};
// Counted from 0, so column G. It has to match both the place of the title above and the number of
// cells that ReadRow adds before the moves: four for the level and two for the board.
static constexpr size_t MovesColumn = 6;
static constexpr int MostMoves = 999; // for which a level's counter has room

static std::string SheetId() { return ModuleSettings::Get<std::string>("LevelSheet_Id", ""); }

std::filesystem::path LevelSheet::File(std::string_view sheetName)
{
    return std::filesystem::path(SheetId()) / fmt::format("{}.csv", sheetName);
}

std::filesystem::path LevelSheet::FindLevel(const std::string& path, int levelIndex)
{
    std::filesystem::path file = LevelFile::Find(path, levelIndex);
    if (file.empty()) file = LevelFile::Of(path, levelIndex).replace_extension(".json");
    // Whichever name was chosen, the file must exist. Callers can therefore take an empty path to
    // mean that the level is missing.
    return std::filesystem::exists(file) ? file : std::filesystem::path();
}

// Gives back the path and not just success, because the import has to know where a level came from
// before it decides where to save it. FindLevel tells a missing level from a damaged one.
std::filesystem::path LevelSheet::LoadLevel(EditGameController& controller, const std::string& path, int levelIndex)
{
    const std::filesystem::path file = FindLevel(path, levelIndex);
    return !file.empty() && LevelFile::LoadLevelFromJsonFile(controller, file) ? file : std::filesystem::path();
}

static Ref<EditGameController> NewBoard() { return New<EditGameController>(*New<CustomGameInitializer>(), nullptr); }

namespace
{

/// Holds one level after the other. Tiles ask the current level whether they are shown; without one, a goal that covers the board would
/// count nothing.
class Reader
{
public:
    EditGameController& Controller() const { return *controller; }

private:
    const Ref<EditGameController> controller = NewBoard();
    // Has to stand below the controller: members are made in this order and destroyed in the
    // reverse one, so the board exists for as long as it is the current one.
    const CurrentGameData::OtherBoard isCurrent{*controller};
};

}

// ---- the export

static void AddCell(CsvRow& row, const auto& value) { row.push_back(fmt::format("{}", value)); }

// These cells come from the index alone and not from the loaded board.
static void ReadLevel(CsvRow& row, int levelIndex)
{
    AddCell(row, levelIndex);
    AddCell(row, LevelEpisodeData::GetEpisodeNumber(levelIndex));
    AddCell(row, LevelEpisodeData::GetOneBasedLevelIndexInTheme(levelIndex));
    AddCell(row, NameOf(LevelDifficultyHelper::Instance().GetLevelDifficulty(levelIndex)));
}

static void ReadBoard(CsvRow& row, const IGameController& controller)
{
    AddCell(row, controller.Width());
    AddCell(row, controller.Height());
}

static void ReadMission(CsvRow& row, const IGameController& controller)
{
    // The moves must remain the first cell here, or they leave MovesColumn and the import no
    // longer finds them under their title.
    AddCell(row, controller.GetAllowedMove());
    if (!controller.Missions().empty())
    {
        const Mission* mission = controller.Missions()[0].Get();
        const auto& named = controller.Initializer().Missions();
        // A mission has no name of its own here, so the initializer's list is searched for one
        // that compares equal, and the first match counts. A null mission matches nothing; it
        // gives "NONE" and "null", so the row still gets both cells.
        const auto found =
            std::ranges::find_if(named, [&](const auto& each) { return mission && each.second && each.second->CompareTo(mission) == 0; });
        if (found == named.end()) Q7NLogger::Log("<color=yellow>Mission Not Found: {0}</color>", mission ? mission->ToString() : "");
        row.push_back(found == named.end() ? "NONE" : found->first);
        if (!mission) Q7NLogger::LogError("mission[0] is null");
        row.push_back(mission ? std::to_string(mission->GetRemainCount(controller)) : "null");
    }
    // The colours in play are those whose priority is not NONE.
    const Ptr colors = controller.GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE);
    AddCell(row,
            std::ranges::count_if(colors->parameter.ColorPriorities, [](auto each) { return each != NormalPieceColorPriority::NONE; }));
}

static void ReadStars(CsvRow& row, const IGameController& controller)
{
    const auto* scores = controller.GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE);
    // Adds three cells in either case, with "X" for a level that has no score setting.
    for (const int star : {1, 2, 3}) row.push_back(scores ? std::to_string(scores->GetScore(star)) : "X");
}

CsvRow CustomLevelExporter::ReadRow(const EditGameController& controller, int levelIndex)
{
    CsvRow row;
    ReadLevel(row, levelIndex);
    ReadBoard(row, controller);
    ReadMission(row, controller);

    // The order of these calls is the order of the columns. A durability reader adds as many cells
    // as its last argument says, a count reader one; changing a number or moving a line shifts all
    // columns to its right. A level with a mission comes to 45 cells in all.
    CustomDurabilityReader<CaptureLock>::Read(row, controller, 6);
    CustomDurabilityReader<BlockerLock>::Read(row, controller, 6);
    CustomDurabilityReader<FixedBlockerPiece>::Read(row, controller, 5);
    CustomCountReader<LineResistancePiece>::Read(row, controller);
    CustomCountReader<FixedMatchLock>::Read(row, controller);
    CustomCountReader<LineResistancePiece>::Read(row, controller);
    // A tile with both walls counts once.
    CustomCountReader<TopWall, RightWall>::Read(row, controller);
    CustomDurabilityReader<FixedSpecialBlockerPiece>::Read(row, controller, 2);
    CustomDurabilityReader<MovableCaptureLock>::Read(row, controller, 4);
    CustomCountReader<EntrancePortal>::Read(row, controller);
    CustomCountReader<LinePiece>::Read(row, controller);
    CustomCountReader<BombPiece>::Read(row, controller);
    CustomCountReader<RainbowPiece>::Read(row, controller);
    CustomCountReader<FlyAwayPiece>::Read(row, controller);

    ReadStars(row, controller);
    return row;
}

std::string CustomLevelExporter::ReadGravity(const EditGameController& controller)
{
    std::vector<std::string> names;
    // Each direction is named once, in the order in which the tiles first bring it. Two levels
    // with the same directions may thus name them in a different order.
    for (const Tile* tile : controller.Tiles())
        for (const Direction direction : tile->DropDirections())
            if (!std::ranges::count(names, NameOf(direction))) names.emplace_back(NameOf(direction));
    return fmt::format("{}", fmt::join(names, "|"));
}

/// All of one length, the header first. Throws when there is no level at all.
static std::vector<CsvRow> ReadFigures(const std::string& path, const std::string& sheetName, SheetReport& report)
{
    // One board serves for all levels, and it is given up when this function returns.
    const Reader reader;
    std::vector<CsvRow> rows(1);
    rows[0].assign(SheetHeader.begin(), SheetHeader.end());
    size_t width = rows[0].size();
    // Ends at the last level that the themes know, or sooner at the first one that can't be
    // loaded.
    for (int level = 1; LevelEpisodeData::ThemeInfo().GetDrawInfoFromLevelIndex(level); ++level)
    {
        const std::filesystem::path file = LevelSheet::LoadLevel(reader.Controller(), path, level);
        if (file.empty())
        {
            // Two reasons look alike up to here. If there is no file, the folder simply ends and
            // the report stays whole; if there is one, it couldn't be read, and the levels from it
            // on are missing from the sheet.
            report.isWhole = LevelSheet::FindLevel(path, level).empty();
            break;
        }
        Q7NLogger::Log("File loaded: " + file.string());
        width = std::max(width, rows.emplace_back(CustomLevelExporter::ReadRow(reader.Controller(), level)).size());
    }
    // Only the header is there. Both exports call this before they write, so nothing has been made
    // yet.
    if (rows.size() == 1) throw SheetTrouble(fmt::format("{} has no level 1 that can be read. No sheet was made", path));
    // Makes a rectangle of the rows, header included, for they differ in length: the header has 8
    // cells, a level many more.
    for (CsvRow& row : rows) row.resize(width);
    report.text = fmt::format("The sheet \"{}\" has {} levels.", sheetName, rows.size() - 1);
    // With the header counted, the number of rows is also the number of the next level: 15 levels
    // make 16 rows, and level 16 is the one that failed.
    if (!report.isWhole) report.text += fmt::format(" Level {} cannot be read: it and those after it are left out.", rows.size());
    return rows;
}

// Names sort by time. The time has dots because ExportToFile makes a file name of it, and Windows
// allows no colons there.
static std::string NameOfNewSheet() { return DateTime::Now().ToString("yyyy-MM-dd HH.mm.ss"); }

SheetReport CustomLevelExporter::ExportToFile(const std::string& path, std::filesystem::path& sheet)
{
    Q7NLogger::Log("<color=lime>EXPORT START</color>");
    SheetReport report;
    std::ostringstream text;
    const std::string sheetName = NameOfNewSheet();
    // Collected in memory first, so that trouble while reading leaves no half-written file behind.
    // ReadFigures also fills in the report.
    for (CsvRow& row : ReadFigures(path, sheetName, report)) Q7NModule::Core::CsvFileWriter(text).WriteRow(row);
    sheet = LevelSheet::File(sheetName);
    WriteFile(sheet, text.str());
    Q7NLogger::Log("<color=lime>EXPORT END</color>");
    return report;
}

// The path is taken by value, since a coroutine keeps its own copy; a reference could outlive the
// caller's string while it waits.
Task<SheetReport> CustomLevelExporter::Export(std::string path)
{
    Q7NLogger::Log("<color=lime>EXPORT START</color>");
    const std::string sheetName = NameOfNewSheet();
    const auto sheetManager = New<GoogleSheetManager>(SheetId());
    // Turns a refused step into SheetTrouble with the manager's own reason, which ends the export
    // there.
    const auto expect = [&](bool isDone)
    {
        if (!isDone) throw SheetTrouble(sheetManager->Failure());
    };
    SheetReport report;
    // Stands before the first co_await on purpose: the board of ReadFigures is no longer the
    // current one when the program goes on, and a folder without levels throws before a sheet is
    // created.
    const std::vector<CsvRow> rows = ReadFigures(path, sheetName, report);
    expect(co_await sheetManager->CreateSheet(sheetName));
    expect(co_await sheetManager->SetRow(sheetName, 1, 1, rows[0]));
    // Rows and columns count from 1. The titles take row 1, so level 1 goes to row 2, where the
    // import looks for it.
    expect(co_await sheetManager->SetRange(sheetName, 2, 1, GoogleSheetManager::Grid(rows.begin() + 1, rows.end())));
    Q7NLogger::Log("<color=lime>EXPORT END</color>");
    co_return report;
}

// ---- the import

/// An empty line is a row of empty cells.
static GoogleSheetManager::Grid ReadRowsFromFile()
{
    CsvFileReader sheet(LevelSheet::File("Import").string());
    CsvRow row;
    // Empty lines must not be dropped, because the place of a row decides which level it belongs
    // to.
    GoogleSheetManager::Grid rows;
    while (!sheet.IsAtEnd()) rows.push_back(sheet.ReadRow(row) ? row : CsvRow());
    return rows;
}

namespace
{

/// The first row has the titles. All rows are read before a level is touched.
class MovesImport
{
public:
    MovesImport(GoogleSheetManager::Grid rows, std::string path, CustomLevelImporter::Changed changed = {});

    bool Next(); // gives the next level its moves; false when none is left
    int ChangedCount() const { return changedCount; }
    SheetReport Report() const;

private:
    // Throws when the level can't be read or saved; Next turns that into the end of the run.
    void Change(int level, int count);

    const std::string path;
    const CustomLevelImporter::Changed changed;
    const Ref<EditGameController> controller = NewBoard();
    std::vector<int> moves; // of the levels that there are, from the first on
    // readCount is also the index in moves of the level that comes next.
    int readCount = 0, changedCount = 0;
    SheetReport end; // why it ends there, when there is more
};

// Does all the checking, so that an object that exists holds usable moves. The parameter is called
// folder and not path, because isThere reads path below and must get the member, not a parameter
// that was moved from.
MovesImport::MovesImport(GoogleSheetManager::Grid rows, std::string folder, CustomLevelImporter::Changed changed)
    : path(std::move(folder)), changed(std::move(changed))
{
    // Brings each row to exactly seven cells, so that the moves can be read by index even in a
    // short or empty one.
    for (GoogleSheetManager::Cells& row : rows) row.resize(MovesColumn + 1);
    if (!rows.empty())
    {
        const GoogleSheetManager::Cells& titles = rows[0];
        // A first row that is blank throughout passes as well and is removed like a row of titles.
        if (Trim(titles[MovesColumn]) != SheetHeader[MovesColumn] && !std::ranges::all_of(titles, IsBlank))
            throw SheetTrouble(fmt::format("the title of column G is \"{}\", and should be \"{}\". No level was changed",
                                           titles[MovesColumn], SheetHeader[MovesColumn]));
        // From here on rows[level - 1] belongs to the level, while its number in the sheet, which
        // the messages give, is level + 1.
        rows.erase(rows.begin());
    }
    while (!rows.empty() && IsBlank(rows.back()[MovesColumn])) rows.pop_back(); // below the last row
    if (rows.empty()) throw SheetTrouble("the sheet \"Import\" has no moves in column G. No level was changed");
    const auto isThere = [&](size_t level) { return !LevelSheet::FindLevel(path, int(level)).empty(); };
    // Stops at the first level without a file. Rows from there on are not checked, since they are
    // left out anyway.
    for (size_t level = 1; level <= rows.size() && isThere(level); ++level)
    {
        const std::string &index = rows[level - 1][0], &cell = rows[level - 1][MovesColumn];
        // A blank Index is accepted, and then the place alone decides. Row 5 may say 4 or nothing;
        // any other text there stops the import.
        if (!IsBlank(index) && Trim(index) != std::to_string(level)) // the sheet was sorted, or has lost a row
            throw SheetTrouble(
                fmt::format("row {} belongs to level {}, and its Index is {}. No level was changed", level + 1, level, index));
        int& count = moves.emplace_back();
        if (!FromText(count, Trim(cell)) || count < 1 || count > MostMoves) // without moves nobody could play it
            throw SheetTrouble(fmt::format("row {} has no number of moves for level {}: \"{}\". They go from 1 to {}. No level was changed",
                                           level + 1, level, cell, MostMoves));
    }
    const size_t next = moves.size() + 1;
    // With 20 rows and 15 levels it says that there is no level 16 and that the rows from 17 on
    // are left out, and the report isn't whole. Levels beyond the last row are only mentioned, for
    // the sheet asked nothing of them.
    if (next <= rows.size()) end = {fmt::format("There is no level {}: the rows from {} on are left out.", next, next + 1), false};
    else if (isThere(next)) end.text = fmt::format("Level {} and those after it keep their moves.", next);
}

bool MovesImport::Next()
{
    if (readCount == int(moves.size())) return false;
    const int level = readCount + 1;
    try
    {
        Change(level, moves[size_t(readCount)]);
        // Counted only after Change has returned, so a level that failed is not among those read.
        ++readCount;
        return true;
    }
    catch (const std::exception& failure)
    {
        end = {fmt::format("Level {} and those after it are left as they were: {}", level, failure.what()), false};
        return false;
    }
}

void MovesImport::Change(int level, int count)
{
    // Held for one level only, so it is not in force while Import waits for the next frame.
    const CurrentGameData::OtherBoard isCurrent(*controller);
    const std::filesystem::path file = LevelSheet::LoadLevel(*controller, path, level), own = LevelFile::Of(path, level);
    if (file.empty()) throw std::runtime_error("its file holds no level, or a damaged one");
    const int former = controller->GetAllowedMove();
    // A level that already has its moves is not written, counted or announced; its file stays as
    // it is.
    if (count == former) return;
    // Both are set, so that the level is saved with the same number as its initial and its present
    // moves.
    controller->SetInitialAllowedMove(count);
    controller->SetAllowedMove(count);
    // A file that lies in the maker's folder is overwritten under the name it has. One from
    // elsewhere stays untouched, and the level is saved under the maker's own name. The folders
    // are compared, not the names, so no second copy arises beside the first.
    WriteFile(file.parent_path() == own.parent_path() ? file : own, JsonSerializationManager::Save(*controller));
    Q7NLogger::Log("Level #{0} move {1} -> {2}", level, former, count);
    // Counted and announced only after the file is written; if that throws, neither happens.
    ++changedCount;
    if (changed) changed(level, count, file);
}

SheetReport MovesImport::Report() const
{
    return {fmt::format("{} levels read, {} changed. {}", readCount, changedCount, end.text), end.isWhole};
}

}

SheetReport CustomLevelImporter::ImportFromFile(const std::string& path)
{
    Q7NLogger::Log("<color=lime>Import START</color>");
    MovesImport running(ReadRowsFromFile(), path);
    while (running.Next())
    {}
    Q7NLogger::Log("<color=lime>EXPORT END</color>");
    return running.Report();
}

Task<SheetReport> CustomLevelImporter::Import(std::string path, Changed changed)
{
    Q7NLogger::Log("<color=lime>Import START</color>");
    const auto sheetManager = New<GoogleSheetManager>(SheetId());
    const std::optional<GoogleSheetManager::Grid> rows =
        co_await sheetManager->GetRange("Import", 1, 1, int(MovesColumn) + 1, LevelEpisodeData::ThemeInfo().MaxLevel + 1);
    if (!rows) throw SheetTrouble(sheetManager->Failure());
    MovesImport running(*rows, path, changed);
    // Waits a frame only after a level that was really changed, and so written. With 300 rows of
    // which 3 differ it waits three times, and the others pass without a pause.
    for (int former = 0; running.Next(); former = running.ChangedCount())
        if (running.ChangedCount() > former) co_await Frame.Next(); // the program plays on meanwhile
    Q7NLogger::Log("<color=lime>EXPORT END</color>");
    co_return running.Report();
}

// ---- the records of plays

std::string PlayRecordHander::SheetId()
{
    // An id that was stored goes before the setting, which serves only until SetSheetId has been
    // called.
    return Store::Main().GetString(sheetIdKey, ModuleSettings::Get<std::string>("PlayRecord_SheetId", ""));
}

void PlayRecordHander::SetSheetId(std::string_view value) { Store::Main().SetString(sheetIdKey, value); }

std::optional<std::string> PlayRecordHander::GetGoogleSheetId()
{
    return Guard([] { return std::optional(SheetId()); });
}

}
