#include "tools/authoring/LevelSheet.h"

#include "engine/core/DateTime.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "foundation/config/Configuration.h"
#include "game/data/LevelDifficultyHelper.h"
#include "game/lobby/episodes/LevelEpisodeData.h"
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
#include "match3/play/EditGameController.h"
#include "match3/play/Mission.h"

namespace Custom
{

using JsonSerializer::JsonSerializationManager;
using Q7NModule::Core::CsvRow;
using ModuleSettings = Q7NModule::ConfigurationSystem::Configuration;

static constexpr std::array SheetHeader{"Index", "Theme", "Index in theme", "Difficulty", "width", "height", "Allowed Moves", "Mission"};
static constexpr size_t MovesColumn = 6;

std::filesystem::path LevelSheet::File(std::string_view sheetName)
{
    return std::filesystem::path(ModuleSettings::Get<std::string>("LevelSheet_Id", "")) / fmt::format("{}.csv", sheetName);
}

std::string LevelSheet::LoadLevel(EditGameController& controller, const std::string& path, int levelIndex)
{
    std::filesystem::path file = GetFilename(path, levelIndex);
    if (!std::filesystem::exists(file) && !std::filesystem::exists(file.replace_extension(".json"))) return {};
    return Guard([&]() -> std::string
    {
        JsonSerializationManager::Load(controller, ReadFile(file), file);
        return controller.Tiles().empty() ? "" : file.string();
    });
}

// ---- the export

static void AddCell(CsvRow& row, const auto& value) { row.push_back(fmt::format("{}", value)); }

/// A cell for each durability from 1 on.
template <class T> static void ReadDurabilities(CsvRow& row, const IGameController& controller, int maxDurability)
{
    for (int durability = 1; durability <= maxDurability; ++durability)
        AddCell(row, std::ranges::count_if(controller.Tiles(), [&](const Tile* tile)
        {
            const T* entity = tile->GetEntity<T>();
            return entity && entity->Durability() == durability;
        }));
}

/// The tiles that hold any of these.
template <class... T> static void ReadCount(CsvRow& row, const IGameController& controller)
{
    AddCell(row, std::ranges::count_if(controller.Tiles(), [](const Tile* tile) { return (tile->GetEntity<T>() || ...); }));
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

CsvRow CustomLevelExporter::ReadRow(const EditGameController& controller, int levelIndex)
{
    CsvRow row;
    AddCell(row, levelIndex);
    AddCell(row, LevelEpisodeData::GetEpisodeNumber(levelIndex));
    AddCell(row, LevelEpisodeData::GetOneBasedLevelIndexInTheme(levelIndex));
    AddCell(row, NameOf(LevelDifficultyHelper::Instance().GetLevelDifficulty(levelIndex)));
    AddCell(row, controller.Width());
    AddCell(row, controller.Height());
    ReadMission(row, controller);

    ReadDurabilities<CaptureLock>(row, controller, 6);
    ReadDurabilities<BlockerLock>(row, controller, 6);
    ReadDurabilities<FixedBlockerPiece>(row, controller, 5);
    ReadCount<LineResistancePiece>(row, controller);
    ReadCount<FixedMatchLock>(row, controller);
    ReadCount<LineResistancePiece>(row, controller);
    ReadCount<TopWall, RightWall>(row, controller);
    ReadDurabilities<FixedSpecialBlockerPiece>(row, controller, 2);
    ReadDurabilities<MovableCaptureLock>(row, controller, 4);
    ReadCount<EntrancePortal>(row, controller);
    ReadCount<LinePiece>(row, controller);
    ReadCount<BombPiece>(row, controller);
    ReadCount<RainbowPiece>(row, controller);
    ReadCount<FlyAwayPiece>(row, controller);

    const auto* scores = controller.GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE);
    for (const int star : {1, 2, 3}) row.push_back(scores ? std::to_string(scores->GetScore(star)) : "X");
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

std::filesystem::path CustomLevelExporter::Export(const std::string& path)
{
    return Guard([&]
    {
        Q7NLogger::Log("<color=lime>EXPORT START</color>");
        const auto controller = New<EditGameController>(*New<CustomGameInitializer>(), nullptr);
        std::vector<CsvRow> rows(1);
        rows[0].assign(SheetHeader.begin(), SheetHeader.end());
        size_t width = 0;
        for (int level = 1; LevelEpisodeData::ThemeInfo().GetDrawInfoFromLevelIndex(level); ++level)
        {
            const std::string file = LevelSheet::LoadLevel(*controller, path, level);
            if (file.empty()) break;
            Q7NLogger::Log("File loaded: " + file);
            width = std::max(width, rows.emplace_back(ReadRow(*controller, level)).size());
        }

        std::ostringstream text;
        for (CsvRow& row : rows)
        {
            row.resize(std::max(width, row.size()));
            Q7NModule::Core::CsvFileWriter(text).WriteRow(row);
        }
        const std::filesystem::path sheet = LevelSheet::File(DateTime::Now().ToString("yyyy-MM-dd HH.mm.ss"));
        WriteFile(sheet, text.str());
        Q7NLogger::Log("<color=lime>EXPORT END</color>");
        return sheet;
    });
}

// ---- the import

bool CustomLevelImporter::Import(const std::string& path)
{
    return Guard([&]
    {
        Q7NLogger::Log("<color=lime>Import START</color>");
        const auto controller = New<EditGameController>(*New<CustomGameInitializer>(), nullptr);
        Q7NModule::Core::CsvFileReader sheet(LevelSheet::File("Import").string());
        CsvRow row;
        sheet.ReadRow(row); // the header

        struct Change
        {
            std::string file, text, line;
        };
        std::vector<Change> changes;
        for (int level = 1; level <= LevelEpisodeData::ThemeInfo().MaxLevel && sheet.ReadRow(row); ++level)
        {
            const std::string file = LevelSheet::LoadLevel(*controller, path, level);
            if (file.empty()) break;
            int moves = 0;
            if (row.size() <= MovesColumn || !FromText(moves, row[MovesColumn]) || moves < 1)
                throw std::invalid_argument(fmt::format("the sheet has no number of moves for level {}", level));
            const int former = controller->GetAllowedMove();
            if (moves == former) continue;
            controller->SetInitialAllowedMove(moves);
            controller->SetAllowedMove(moves);
            changes.push_back(
                {file, JsonSerializationManager::Save(*controller), fmt::format("Level #{0} move {1} -> {2}", level, former, moves)});
        }

        for (const Change& change : changes)
        {
            Q7NLogger::Log(change.line);
            WriteFile(change.file, change.text);
        }
        Q7NLogger::Log("<color=lime>EXPORT END</color>");
        return true;
    });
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
