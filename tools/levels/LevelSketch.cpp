#include "tools/levels/LevelSketch.h"

#include "game/rules/definition/CustomColorIndex.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/rules/pieces/HitCountPieces.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/matching/Creator.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/NormalPieceGlobalSetting.h"
#include "match3/model/parameters/NestedEntityParameters.h"
#include "match3/model/parameters/SettingParameters.h"
#include "match3/model/SpawnPieceGlobalSetting.h"
#include "match3/play/EditGameController.h"
#include "match3/play/MissionKinds.h"

using namespace Custom;

namespace
{

struct Cell
{
    char letter;
    Ref<Entity> entity; // null for none
    bool visible = true, canPass = true;
};

const std::vector<Cell>& Cells()
{
    [[clang::no_destroy]] static const std::vector<Cell> cells = []
    {
        std::vector<Cell> made{{'+', CustomGameInitializer::Initializer().EntityTemplates().at(EntityIndex::DEFAULT_CREATOR), false, false},
                               {'#', nullptr, false, false},
                               {'~', nullptr, false, true},
                               {'.', nullptr},
                               {'"', nullptr},
                               {'?', New<CustomNormalPiece>(ColorIndex::RANDOM)},
                               {'-', New<CustomLinePiece>(LineDirection::HORIZONTAL)},
                               {'|', New<CustomLinePiece>(LineDirection::VERTICAL)},
                               {'*', New<CustomBombPiece>()},
                               {'^', New<CustomFlyAwayPiece>()},
                               {'@', New<CustomRainbowPiece>(0)},
                               {'A', New<CustomSquareExplosionPiece>(CustomSquareExplosionPiece::Type::Fixed, 4)},
                               {'C', New<CustomHitAllPiece>(2, 2, CustomHitAllPiece::TYPE::Normal)},
                               {'S', New<CustomSpinHitPiece>()}};
        for (int color = 0; color < CustomColorIndex::Count; ++color)
            made.push_back({CustomColorIndex::ColorIndexToChar(ColorIndex(color), 0), New<CustomNormalPiece>(ColorIndex(color))});
        return made;
    }();
    return cells;
}

/// What goals are about.
const std::vector<std::pair<std::string, Ref<Entity>>>& Goals()
{
    [[clang::no_destroy]] static const std::vector<std::pair<std::string, Ref<Entity>>> goals = []
    {
        std::vector<std::pair<std::string, Ref<Entity>>> made{
            {"any", New<CustomNormalPiece>(ColorIndex::ALL)},
            {"line", New<CustomLinePiece>(LineDirection::HORIZONTAL)},
            {"bomb", New<CustomBombPiece>()},
            {"rocket", New<CustomFlyAwayPiece>()},
            {"special", New<CustomRainbowPiece>(0)},
            {"cake", New<CustomHitAllPiece>(2, 2, CustomHitAllPiece::TYPE::Normal)},
            {"case", New<CustomSpinHitPiece>()},
            {"apple", New<CustomSquareExplosionPiece>(CustomSquareExplosionPiece::Type::Fixed, 4)}};
        for (int color = 0; color < CustomColorIndex::Count; ++color)
        {
            std::string name = CustomColorIndex::ColorIndexToString(ColorIndex(color));
            name[0] = char(std::tolower(name[0]));
            made.emplace_back(name, New<CustomNormalPiece>(ColorIndex(color)));
        }
        return made;
    }();
    return goals;
}

/// The same piece in the same colour and direction.
bool IsSame(const Entity& a, const Entity& b)
{
    return a.Index() == b.Index() && a.GetColor() == b.GetColor() && (a.Index() != EntityIndex::LINE_PIECE || a.CompareTo(&b) == 0);
}

class SketchReader
{
public:
    explicit SketchReader(std::string_view sketch) : text(std::string(sketch)) {}

    Ref<EditGameController> Read()
    {
        level->InitializeBeforeLoad();
        Ptr(level->GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE))->parameter.isAuto = true;
        std::string line;
        for (int number = 1; std::getline(text, line); ++number)
        {
            try
            {
                ReadLine(line);
            }
            catch (const std::exception& error)
            {
                throw std::runtime_error(fmt::format("line {}: {}", number, error.what()));
            }
        }
        if (rows.empty()) throw std::runtime_error("there is no board");
        if (missions.empty()) throw std::runtime_error("there is no goal");
        level->SetMissions(missions);
        PutBoard();
        return level;
    }

private:
    void ReadLine(const std::string& line)
    {
        std::istringstream words(line);
        std::string what;
        if (!(words >> what)) return;
        if (what == "moves") level->SetAllowedMove(Number(words));
        else if (what == "colors") ReadColors(words);
        else if (what == "rain") ReadRain(words);
        else if (what == "goal") missions.push_back(ReadGoal(words));
        else if (!rows.empty() && rows[0].size() != what.size()) throw std::runtime_error("the rows differ in length");
        else rows.push_back(what);
    }

    static int Number(std::istringstream& words)
    {
        int number = 0;
        if (!(words >> number) || number < 1) throw std::runtime_error("a number is missing");
        return number;
    }

    void ReadColors(std::istringstream& words)
    {
        auto& priorities =
            Ptr(level->GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE))->parameter.ColorPriorities;
        std::ranges::fill(priorities, NormalPieceColorPriority::NONE);
        for (std::string name; words >> name;)
        {
            const bool isFrequent = name.back() == '*';
            if (isFrequent) name.pop_back();
            priorities.at(size_t(What(name)->GetColor().Value())) =
                isFrequent ? NormalPieceColorPriority::HIGH : NormalPieceColorPriority::LOW;
        }
    }

    void ReadRain(std::istringstream& words)
    {
        std::string what;
        words >> what;
        const Ref<Entity> entity = What(what);
        SpawnConditionParameter& record = Ptr(level->GetSpawnPieceGlobalSetting(*entity))->parameter;
        record.maxCount = Number(words);
        record.generateInterval = Number(words);
        raining.emplace_back(entity, true);
    }

    static Ref<Entity> What(const std::string& name)
    {
        for (const auto& [known, entity] : Goals())
            if (known == name) return entity;
        throw std::runtime_error(fmt::format("what is {}?", name));
    }

    static Ref<Mission> ReadGoal(std::istringstream& words)
    {
        std::string what, first, second;
        words >> what;
        Ref<Mission> mission;
        if (what == "merge")
        {
            words >> first >> second;
            auto merge = New<MergeSpecialPieceMission>(What(first), What(second));
            merge->SetGoal(Number(words));
            return merge;
        }
        // A case opens by hits, everything else counts when it goes.
        if (what == "case") return WithGoal(New<HitEntityMission>(What(what)), Number(words));
        return WithGoal(New<DestroyEntityMission>(What(what)), Number(words));
    }
    template <class T> static Ref<Mission> WithGoal(const Ref<T>& mission, int goal)
    {
        mission->SetGoal(goal);
        return mission;
    }

    void PutBoard()
    {
        level->SetWidth(int(rows[0].size()));
        level->SetHeight(int(rows.size()));
        for (int y = 0; y < level->Height(); ++y)
            for (int x = 0; x < level->Width(); ++x)
            {
                const char letter = rows[size_t(level->Height() - 1 - y)][size_t(x)];
                const auto cell = std::ranges::find(Cells(), letter, &Cell::letter);
                if (cell == Cells().end()) throw std::runtime_error(fmt::format("what is {} on the board?", letter));
                Ref<Tile> tile = level->CreateTile(x, y);
                tile->SetVisible(cell->visible);
                tile->SetCanPassThroughPiece(cell->canPass);
                if (cell->entity)
                {
                    const Ref<Entity> entity = cell->entity->Clone();
                    if (IRect* rect = entity->As<IRect>()) rect->SetPivot(*tile);
                    if (auto* creator = entity->As<DefaultCreator>()) creator->parameter.creatorSelections = raining;
                    tile->AddOrUpdateEntity(entity);
                }
                level->GetBoard().Add(tile);
            }
    }

    Ref<EditGameController> level = New<EditGameController>(CustomGameInitializer::Initializer(), nullptr);
    std::istringstream text;
    std::vector<std::string> rows;
    std::vector<Ref<Mission>> missions;
    std::vector<CreatorSelectionParameter> raining;
};

/// An entry of each list to a line, so that a change to a level is seen where it was made.
std::string Format(const Json& level)
{
    std::string text = "{";
    for (const auto& [key, value] : level.get_object())
    {
        text += fmt::format("{}\n\"{}\": ", text.size() > 1 ? "," : "", std::string_view(key));
        if (!value.is_array()) text += WriteJson(value);
        else
        {
            text += "[";
            for (const Json& item : value.get_array()) text += (text.back() == '[' ? "\n  " : ",\n  ") + WriteJson(item);
            text += "]";
        }
    }
    return text + "\n}\n";
}

}

std::string LevelSketch::ToJson(std::string_view sketch)
{
    using JsonSerializer::JsonSerializationManager;
    Json level = ParseJson(JsonSerializationManager::Save(*SketchReader(sketch).Read()));

    // Only those settings that the sketch changed: the others follow the game.
    auto untouched = New<EditGameController>(CustomGameInitializer::Initializer(), nullptr);
    untouched->InitializeBeforeLoad();
    const Json usual = ParseJson(JsonSerializationManager::Save(*untouched)).at("globalSettings");
    JsonArray& settings = level.at("globalSettings").get_array();
    const JsonArray& usualSettings = usual.get_array();
    JsonArray changed;
    for (const Json& setting : settings)
        if (std::find(usualSettings.begin(), usualSettings.end(), setting) == usualSettings.end()) changed.push_back(setting);
    settings = changed;
    return Format(level);
}

static char LetterOf(const Tile& tile)
{
    const Entity* piece = tile.HasCreator() ? tile.GetEntity(EntityIndex::DEFAULT_CREATOR) : tile.Piece();
    if (const IRect* rect = piece ? piece->As<IRect>() : nullptr; rect && !rect->IsRootTile(tile)) return '"';
    for (const Cell& cell : Cells())
        if (piece ? cell.entity && IsSame(*cell.entity, *piece)
                  : !cell.entity && cell.visible == tile.Visible() && cell.canPass == tile.CanPassThroughPiece())
            return cell.letter;
    return '?';
}

static std::string NameOfGoal(const Entity* entity)
{
    for (const auto& [name, known] : Goals())
        if (entity && known->Index() == entity->Index() && known->GetColor() == entity->GetColor()) return name;
    return "something";
}

std::string LevelSketch::Of(const IGameController& level)
{
    std::string text = fmt::format("moves {}\ncolors", level.GetAllowedMove());
    const auto& priorities =
        Ptr(level.GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE))->parameter.ColorPriorities;
    for (size_t color = 0; color < priorities.size(); ++color)
        if (priorities[color] != NormalPieceColorPriority::NONE)
            text += " " + NameOfGoal(&*New<CustomNormalPiece>(ColorIndex(int(color)))) +
                    (priorities[color] == NormalPieceColorPriority::HIGH ? "*" : "");
    text += "\n";
    for (const Ref<Mission>& mission : level.Missions())
    {
        if (!mission) continue;
        const auto* merge = dynamic_cast<const MergeSpecialPieceMission*>(mission.Get());
        const std::string what = NameOfGoal(mission->MissionEntity());
        text += merge ? fmt::format("goal merge {} {} {}\n", what, NameOfGoal(merge->parameter.Entity.Get()), merge->GetRemainCount(level))
                      : fmt::format("goal {} {}\n", what, mission->GetRemainCount(level));
    }
    for (const Ref<GlobalSetting>& setting : level.GlobalSettings())
    {
        const auto* spawn = dynamic_cast<const SpawnPieceGlobalSetting*>(setting.Get());
        const auto makesIt = [&](const Tile* tile)
        {
            const auto* creator = tile->GetEntity<DefaultCreator>();
            return creator && creator->IsSelected(*spawn->parameter.creatorEntity);
        };
        if (spawn && std::ranges::any_of(level.Tiles(), makesIt))
            text += fmt::format("rain {} {} {}\n", NameOfGoal(spawn->parameter.creatorEntity.Get()), spawn->parameter.maxCount,
                                spawn->parameter.generateInterval);
    }
    for (int y = level.Height() - 1; y >= 0; --y)
    {
        for (int x = 0; x < level.Width(); ++x) text += LetterOf(*level.GetTile(x, y));
        text += "\n";
    }
    return text;
}
