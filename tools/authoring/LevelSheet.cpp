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

static constexpr std::array SheetHeader{"Index", "Theme", "Index in theme", "Difficulty", "width", "height", "Allowed Moves", "Mission"};
static constexpr size_t MovesColumn = 6;

static std::string SheetId() { return ModuleSettings::Get<std::string>("LevelSheet_Id", ""); }

std::filesystem::path LevelSheet::File(std::string_view sheetName)
{
    return std::filesystem::path(SheetId()) / fmt::format("{}.csv", sheetName);
}

std::filesystem::path LevelSheet::FindLevel(const std::string& path, int levelIndex)
{
    std::filesystem::path file = LevelFile::Find(path, levelIndex);
    if (file.empty()) file = LevelFile::Of(path, levelIndex).replace_extension(".json");
    return std::filesystem::exists(file) ? file : std::filesystem::path();
}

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
    const CurrentGameData::OtherBoard isCurrent{*controller};
};

}

// ---- the export

static void AddCell(CsvRow& row, const auto& value) { row.push_back(fmt::format("{}", value)); }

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
    AddCell(row, controller.GetAllowedMove());
    if (!controller.Missions().empty())
    {
        const Mission* mission = controller.Missions()[0].Get();
        const auto& named = controller.Initializer().Missions();
        const auto found =
            std::ranges::find_if(named, [&](const auto& each) { return mission && each.second && each.second->CompareTo(mission) == 0; });
        if (found == named.end()) Q7NLogger::Log("<color=yellow>Mission Not Found: {0}</color>", mission ? mission->ToString() : "");
        row.push_back(found == named.end() ? "NONE" : found->first);
        if (!mission) Q7NLogger::LogError("mission[0] is null");
        row.push_back(mission ? std::to_string(mission->GetRemainCount(controller)) : "null");
    }
    const Ptr colors = controller.GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE);
    AddCell(row,
            std::ranges::count_if(colors->parameter.ColorPriorities, [](auto each) { return each != NormalPieceColorPriority::NONE; }));
}

static void ReadStars(CsvRow& row, const IGameController& controller)
{
    const auto* scores = controller.GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE);
    for (const int star : {1, 2, 3}) row.push_back(scores ? std::to_string(scores->GetScore(star)) : "X");
}

CsvRow CustomLevelExporter::ReadRow(const EditGameController& controller, int levelIndex)
{
    CsvRow row;
    ReadLevel(row, levelIndex);
    ReadBoard(row, controller);
    ReadMission(row, controller);

    CustomDurabilityReader<CaptureLock>::Read(row, controller, 6);
    CustomDurabilityReader<BlockerLock>::Read(row, controller, 6);
    CustomDurabilityReader<FixedBlockerPiece>::Read(row, controller, 5);
    CustomCountReader<LineResistancePiece>::Read(row, controller);
    CustomCountReader<FixedMatchLock>::Read(row, controller);
    CustomCountReader<LineResistancePiece>::Read(row, controller);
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
    for (const Tile* tile : controller.Tiles())
        for (const Direction direction : tile->DropDirections())
            if (!std::ranges::count(names, NameOf(direction))) names.emplace_back(NameOf(direction));
    return fmt::format("{}", fmt::join(names, "|"));
}

/// All of one length, the header first.
static std::vector<CsvRow> ReadFigures(const std::string& path)
{
    const Reader reader;
    std::vector<CsvRow> rows(1);
    rows[0].assign(SheetHeader.begin(), SheetHeader.end());
    size_t width = rows[0].size();
    for (int level = 1; LevelEpisodeData::ThemeInfo().GetDrawInfoFromLevelIndex(level); ++level)
    {
        const std::filesystem::path file = LevelSheet::LoadLevel(reader.Controller(), path, level);
        if (file.empty()) break;
        Q7NLogger::Log("File loaded: " + file.string());
        width = std::max(width, rows.emplace_back(CustomLevelExporter::ReadRow(reader.Controller(), level)).size());
    }
    for (CsvRow& row : rows) row.resize(width);
    return rows;
}

static std::string NameOfNewSheet() { return DateTime::Now().ToString("yyyy-MM-dd HH.mm.ss"); }

std::filesystem::path CustomLevelExporter::ExportToFile(const std::string& path)
{
    Q7NLogger::Log("<color=lime>EXPORT START</color>");
    return Guard([&]
    {
        std::ostringstream text;
        for (CsvRow& row : ReadFigures(path)) Q7NModule::Core::CsvFileWriter(text).WriteRow(row);
        const std::filesystem::path sheet = LevelSheet::File(NameOfNewSheet());
        WriteFile(sheet, text.str());
        Q7NLogger::Log("<color=lime>EXPORT END</color>");
        return sheet;
    });
}

Task<> CustomLevelExporter::Export(std::string path)
{
    Q7NLogger::Log("<color=lime>EXPORT START</color>");
    const std::string sheetName = NameOfNewSheet();
    const auto sheetManager = New<GoogleSheetManager>(SheetId());
    const auto expect = [&](bool isDone)
    {
        if (!isDone) throw std::runtime_error(sheetManager->Failure());
    };
    expect(co_await sheetManager->CreateSheet(sheetName));
    const std::vector<CsvRow> rows = ReadFigures(path);
    expect(co_await sheetManager->SetRow(sheetName, 1, 1, rows[0]));
    expect(co_await sheetManager->SetRange(sheetName, 2, 1, GoogleSheetManager::Grid(rows.begin() + 1, rows.end())));
    Q7NLogger::Log("<color=lime>EXPORT END</color>");
}

// ---- the import

/// From the second row on. An empty line is a row of empty cells.
static std::vector<std::string> ReadMovesFromFile()
{
    CsvFileReader sheet(LevelSheet::File("Import").string());
    CsvRow row;
    sheet.ReadRow(row); // the header
    std::vector<std::string> cells;
    while (!sheet.IsAtEnd()) cells.push_back(sheet.ReadRow(row) && row.size() > MovesColumn ? row[MovesColumn] : "");
    return cells;
}

/// Of the levels that there are, from the first on. All cells are read before a level is touched.
static std::vector<int> ReadMoves(std::vector<std::string> cells, const std::string& path)
{
    while (!cells.empty() && IsBlank(cells.back())) cells.pop_back(); // below the last row
    std::vector<int> moves;
    for (const std::string& cell : cells)
    {
        const int level = int(moves.size()) + 1;
        if (LevelSheet::FindLevel(path, level).empty()) break;
        int& count = moves.emplace_back();
        if (!FromText(count, Trim(cell)) || count < 1) // without moves nobody could play it
            throw std::invalid_argument(
                fmt::format("row {} has no number of moves for level {}: \"{}\". No level was changed", level + 1, level, cell));
    }
    return moves;
}

/// The level's file if it had other moves, else an empty path; nothing when it cannot be read.
static std::optional<std::filesystem::path> ChangeMoves(EditGameController& controller, const std::string& path, int level, int moves)
{
    const CurrentGameData::OtherBoard isCurrent(controller);
    const std::filesystem::path file = LevelSheet::LoadLevel(controller, path, level), own = LevelFile::Of(path, level);
    if (file.empty()) return std::nullopt;
    const int former = controller.GetAllowedMove();
    if (moves == former) return std::filesystem::path();
    Q7NLogger::Log("Level #{0} move {1} -> {2}", level, former, moves);
    controller.SetInitialAllowedMove(moves);
    controller.SetAllowedMove(moves);
    WriteFile(file.parent_path() == own.parent_path() ? file : own, JsonSerializationManager::Save(controller));
    return file;
}

void CustomLevelImporter::ImportFromFile(const std::string& path)
{
    Q7NLogger::Log("<color=lime>Import START</color>");
    const Ref<EditGameController> controller = NewBoard();
    int level = 0;
    for (const int moves : ReadMoves(ReadMovesFromFile(), path))
        if (!ChangeMoves(*controller, path, ++level, moves)) break;
    Q7NLogger::Log("<color=lime>EXPORT END</color>");
}

Task<> CustomLevelImporter::Import(std::string path, Changed changed)
{
    Q7NLogger::Log("<color=lime>Import START</color>");
    const auto sheetManager = New<GoogleSheetManager>(SheetId());
    const std::optional<std::vector<std::string>> cells =
        co_await sheetManager->GetColumn("Import", 2, int(MovesColumn) + 1, LevelEpisodeData::ThemeInfo().MaxLevel);
    if (!cells) throw std::runtime_error(sheetManager->Failure());
    const Ref<EditGameController> controller = NewBoard();
    int level = 0;
    for (const int moves : ReadMoves(*cells, path))
    {
        const std::optional<std::filesystem::path> file = ChangeMoves(*controller, path, ++level, moves);
        if (!file) break;
        if (file->empty()) continue;
        if (changed) changed(level, moves, *file);
        co_await Frame.Next(); // the program plays on meanwhile
    }
    Q7NLogger::Log("<color=lime>EXPORT END</color>");
}

// ---- the records of plays

std::string PlayRecordHander::SheetId()
{
    return Store::Main().GetString(sheetIdKey, ModuleSettings::Get<std::string>("PlayRecord_SheetId", ""));
}

void PlayRecordHander::SetSheetId(std::string_view value) { Store::Main().SetString(sheetIdKey, value); }

std::optional<std::string> PlayRecordHander::GetGoogleSheetId()
{
    return Guard([] { return std::optional(SheetId()); });
}

}
