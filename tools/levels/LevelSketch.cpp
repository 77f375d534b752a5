#include "tools/levels/LevelSketch.h"

#include "engine/core/Encoding.h"
#include "engine/core/Words.h"
#include "engine/store/Folders.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/gimmicks/Path.h"
#include "match3/matching/Creator.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/NormalPieceGlobalSetting.h"
#include "match3/model/parameters/ColorAndPathParameters.h"
#include "match3/model/SpawnPieceGlobalSetting.h"
#include "match3/play/EditGameController.h"
#include "match3/play/MissionKinds.h"
#include "tools/levels/SketchWords.h"

using namespace Custom;

namespace
{

using Phrase = SketchWords::Words;

/// What each letter stands for: phrases, with commas between them.
using Legend = std::map<char, std::string>;

Legend UsualLetters()
{
    return {{'+', "hole, creator"}, {'#', "hole"},   {'~', "gap"},     {'.', ""},       {'"', ""},       {'?', "piece"}, {'r', "red"},
            {'y', "yellow"},        {'g', "green"},  {'b', "blue"},    {'p', "purple"}, {'o', "orange"}, {'-', "line"},  {'|', "column"},
            {'*', "bomb"},          {'^', "rocket"}, {'@', "special"}, {'A', "apple"},  {'C', "cake"},   {'S', "case"}};
}

constexpr std::pair<std::string_view, MissionIndex> GoalVerbs[] = {
    {"destroy", MissionIndex::DESTROY_ENTITY},           {"hit", MissionIndex::HIT_ENTITY},   {"clear", MissionIndex::ELIMINATE_ENTITY},
    {"wear", MissionIndex::ELIMINATE_DURABILITY_ENTITY}, {"fill", MissionIndex::FILL_ENTITY}, {"merge", MissionIndex::MERGE_SPECIAL_PIECE}};

MissionIndex UsualVerb(const SketchWords& words, const Entity& entity)
{
    const Mission* usual = words.UsualMission(entity.Index(), entity.DisplayType());
    return usual ? usual->Index() : MissionIndex::DESTROY_ENTITY;
}

class SketchReader
{
public:
    explicit SketchReader(IGameController& level) : level(level), words(level.Initializer()) {}
    SketchReader(IGameController& level, std::vector<Ref<Mission>> goals)
        : level(level), words(level.Initializer()), missions(std::move(goals)), needsGoal(false)
    {}

    /// All but the controller's InitializeAfterLoad.
    void Read(std::string_view sketch)
    {
        level.InitializeBeforeLoad();
        if (auto* score = level.GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE)) score->parameter.isAuto = true;

        std::istringstream text{std::string(sketch)};
        int number = 0;
        for (std::string line; std::getline(text, line);) InLine(++number, [&] { ReadLine(line, number); });
        if (pictures[0].empty()) throw std::runtime_error("there is no board");
        if (missions.empty() && needsGoal) throw std::runtime_error("there is no goal");
        level.SetMissions(missions);
        PutBoard();
    }

private:
    struct Row
    {
        int line;
        std::string letters;
    };

    static void InLine(int number, const std::function<void()>& read)
    {
        try
        {
            read();
        }
        catch (const std::exception& error)
        {
            throw std::runtime_error(fmt::format("line {}: {}", number, error.what()));
        }
    }

    void ReadLine(std::string line, int number)
    {
        std::ranges::replace_if(line, [](char letter) { return std::isspace(uint8_t(letter)); }, ' ');
        Phrase rest = SketchWords::Split(line);
        if (rest.empty() || rest[0] == "//") return;
        const std::string what = rest[0];
        rest.erase(rest.begin());

        if (what == "moves") ReadMoves(rest);
        else if (what == "colors") ReadColors(rest);
        else if (what == "rain") ReadRain(rest);
        else if (what == "set") ReadSetting(rest);
        else if (what == "goal") missions.push_back(ReadGoal(rest));
        else if (what == "part") ReadPart(rest);
        else if (what == "layer") firstPicture = pictures.size();
        else if (what.size() == 1 && !rest.empty() && rest[0] == "=")
        {
            legend[what[0]] = fmt::format("{}", fmt::join(rest.begin() + 1, rest.end(), " "));
            legendLines[what[0]] = number;
        }
        else ReadRows(SketchWords::Split(line), number);
    }

    /// One row, or that row of several layers side by side.
    void ReadRows(const Phrase& rows, int number)
    {
        if (rows.size() > 1 && rows[1].size() != rows[0].size()) throw std::runtime_error(fmt::format("what is {}?", rows[0]));
        pictures.resize(std::max(pictures.size(), firstPicture + rows.size()));
        for (size_t layer = 0; layer < rows.size(); ++layer)
        {
            if (!pictures[0].empty() && pictures[0][0].letters.size() != rows[layer].size())
                throw std::runtime_error("the rows differ in length");
            pictures[firstPicture + layer].push_back({number, rows[layer]});
        }
    }

    static bool IsNumber(const std::string& word) { return std::isdigit(uint8_t(word[0])); }

    static int Number(const Phrase& phrase, size_t position, int least = 1)
    {
        int number = 0;
        if (position >= phrase.size()) throw std::runtime_error("a number is missing");
        if (!FromText(number, phrase[position]) || number < least)
            throw std::runtime_error(fmt::format("{} is no number from {} up", phrase[position], least));
        return number;
    }

    void ReadMoves(const Phrase& phrase)
    {
        level.SetInitialAllowedMove(Number(phrase, 0));
        level.SetAllowedMove(Number(phrase, 0));
    }

    void ReadColors(const Phrase& names)
    {
        auto& priorities =
            Ptr(level.GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE))->parameter.ColorPriorities;
        std::ranges::fill(priorities, NormalPieceColorPriority::NONE);
        for (std::string name : names)
        {
            const bool isFrequent = name.back() == '*';
            if (isFrequent) name.pop_back();
            priorities.at(size_t(words.ReadWord(name)->GetColor().Value())) =
                isFrequent ? NormalPieceColorPriority::HIGH : NormalPieceColorPriority::LOW;
        }
    }

    /// Creators know an entity in the form that its spawn setting has.
    SpawnConditionParameter& SpawnRecordOf(const Entity& entity) const
    {
        SpawnPieceGlobalSetting* setting = level.GetSpawnPieceGlobalSetting(entity);
        if (!setting) throw std::runtime_error(fmt::format("{} does not rain", words.Write(entity)));
        return setting->parameter;
    }

    void ReadRain(const Phrase& phrase)
    {
        const size_t numbers = size_t(std::ranges::find_if(phrase, IsNumber) - phrase.begin());
        SpawnConditionParameter& record = SpawnRecordOf(*words.Read(std::span(phrase).first(numbers)));
        record.maxCount = Number(phrase, numbers, 0);
        record.generateInterval = Number(phrase, numbers + 1, 0);
        for (const std::string& field : std::span(phrase).subspan(numbers + 2)) words.ReadField(record, field);
        raining.emplace_back(record.creatorEntity, true);
    }

    void ReadSetting(const Phrase& phrase)
    {
        const auto index = ValueOf<GlobalSettingIndex>(phrase.empty() ? "" : SketchWords::Upper(phrase[0]));
        GlobalSetting* setting = index ? level.GetGlobalSetting(*index) : nullptr;
        if (!setting) throw std::runtime_error("the game has no such setting");
        for (const std::string& field : std::span(phrase).subspan(1)) words.ReadField(setting->GetParameter(), field);
    }

    Ref<Mission> ReadGoal(Phrase phrase) const
    {
        if (phrase.empty()) throw std::runtime_error("a name is missing");
        std::optional<MissionIndex> verb;
        for (const auto& [name, index] : GoalVerbs)
            if (name == phrase[0]) verb = index;
        if (verb) phrase.erase(phrase.begin());

        const int count = !phrase.empty() && IsNumber(phrase.back()) ? Number(phrase, phrase.size() - 1) : 0;
        if (count) phrase.pop_back();

        Ref<Entity> partner;
        if (verb == MissionIndex::MERGE_SPECIAL_PIECE && phrase.size() == 2)
        {
            partner = words.ReadWord(phrase.back());
            phrase.pop_back();
        }

        const Ref<Entity> entity = words.Read(phrase, SketchWords::Use::Goal);
        const auto& templates = level.Initializer().MissionTemplates();
        const auto prototype = templates.find(verb.value_or(UsualVerb(words, *entity)));
        if (prototype == templates.end()) throw std::runtime_error("the game has no such goal");
        const Ref<Mission> mission = prototype->second->Clone();
        mission->SetMissionEntity(entity);
        if (auto* pair = dynamic_cast<EntityAndGoalParameter*>(&mission->GetParameter())) pair->Entity = partner;
        if (auto* goal = dynamic_cast<IGoal*>(&mission->GetParameter()))
        {
            goal->GoalCount() = count;
            goal->AutoCalculatedGoal() = count == 0;
        }
        else if (count) throw std::runtime_error("this goal is about all that there are");
        return mission;
    }

    void ReadPart(const Phrase& phrase)
    {
        CameraDetailParameter part;
        part.x = part.initialX = {Number(phrase, 0, 0), Number(phrase, 1, 0)};
        part.missions.push_back(ReadGoal(Phrase(phrase.begin() + 2, phrase.end())));
        if (parts.empty()) missions.push_back(part.missions.front()->Clone()); // the first one's is the level's goal to begin with
        parts.push_back(std::move(part));
    }

    // ---- the board

    void PutBoard()
    {
        level.SetWidth(int(pictures[0][0].letters.size()));
        level.SetHeight(int(pictures[0].size()));
        for (CameraDetailParameter& part : parts) part.y = part.initialY = {0, level.Height() - 1};
        if (!parts.empty()) Ptr(level.GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA))->parameter.cameraDetails = parts;
        for (int y = 0; y < level.Height(); ++y)
            for (int x = 0; x < level.Width(); ++x) level.GetBoard().Add(level.CreateTile(x, y));

        for (const std::vector<Row>& picture : pictures)
        {
            if (int(picture.size()) != level.Height()) throw std::runtime_error("the layers differ in height");
            for (Tile* tile : level.Tiles())
            {
                const Row& row = picture[size_t(level.Height() - 1 - tile->Y())];
                const char letter = row.letters[size_t(tile->X())];
                const auto explained = legendLines.find(letter);
                InLine(explained == legendLines.end() ? row.line : explained->second, [&] { PutLetter(*tile, letter); });
            }
        }
        for (const auto& [tile, entity] : paths) tile->AddOrUpdateEntity(entity);
        for (Tile* tile : level.Tiles())
            for (const Ref<Entity>& entity : tile->Entities().Snapshot()) MakeRoom(*tile, *entity);
    }

    void PutLetter(Tile& tile, char letter)
    {
        const auto meaning = legend.find(letter);
        if (meaning == legend.end()) throw std::runtime_error(fmt::format("what is {} on the board?", letter));
        Phrase phrase;
        for (std::string word : SketchWords::Split(meaning->second + ","))
        {
            const bool isLast = word.ends_with(',');
            if (isLast) word.pop_back();
            if (!word.empty()) phrase.push_back(word);
            if (isLast && !phrase.empty()) Put(tile, std::exchange(phrase, {}));
        }
    }

    /// Takes "name=value" out of a phrase.
    static std::optional<std::string> Take(Phrase& phrase, std::string_view start)
    {
        const auto word = std::ranges::find_if(phrase, [&](const std::string& each) { return each.starts_with(start); });
        if (word == phrase.end()) return {};
        std::string value = word->substr(start.size());
        phrase.erase(word);
        return value;
    }

    void Put(Tile& tile, Phrase phrase)
    {
        if (phrase[0] == "hole" || phrase[0] == "gap")
        {
            tile.SetVisible(false);
            tile.SetCanPassThroughPiece(phrase[0] == "gap");
            return;
        }
        if (phrase[0] == "falls") return PutGravity(tile, phrase);

        const std::optional<std::string> path = Take(phrase, "path="), makes = Take(phrase, "makes=");
        const Ref<Entity> entity = words.Read(phrase);
        if (IRect* rect = entity->As<IRect>()) rect->SetPivot(tile);
        if (auto* creator = entity->As<Creator>()) creator->parameter.creatorSelections = makes ? Selections(*makes) : raining;
        if (path) PutPath(tile, *entity, *path);
        else tile.AddOrUpdateEntity(entity);
    }

    static void PutGravity(Tile& tile, const Phrase& phrase)
    {
        tile.SetDropDirections({});
        for (const std::string& word : std::span(phrase).subspan(1))
        {
            const Direction direction = ValueOf<Direction>(SketchWords::Upper(word)).value_or(Direction::NONE);
            if (!IsReal(direction)) throw std::runtime_error(fmt::format("where is {}?", word));
            tile.AddDropDirection(direction);
        }
    }

    std::vector<CreatorSelectionParameter> Selections(const std::string& names) const
    {
        std::vector<CreatorSelectionParameter> selections;
        for (const std::string& name : SketchWords::Split(names, '+'))
            selections.emplace_back(SpawnRecordOf(*words.ReadWord(name)).creatorEntity, true);
        return selections;
    }

    void PutPath(Tile& start, const Entity& entity, const std::string& steps)
    {
        std::vector<Tile*> tiles{&start};
        for (const char step : steps)
        {
            const size_t side = std::string_view("dlur").find(step);
            tiles.push_back(side == std::string_view::npos ? nullptr
                                                           : level.GetTile(tiles.back()->X(), tiles.back()->Y(), Direction(2 * side)));
            if (!tiles.back()) throw std::runtime_error(fmt::format("the path {} leads nowhere", steps));
        }
        for (size_t i = 0; i < tiles.size(); ++i)
        {
            const Ref<Entity> link = entity.Clone();
            auto* record = dynamic_cast<AbstractPathParameter*>(link->GetParameter());
            if (!record) throw std::runtime_error(fmt::format("{} is no path", words.Write(entity)));
            const PathPlace place = PathPlaceAlong(tiles, i);
            record->type = place.type;
            record->input = place.input;
            record->output = place.output;
            const auto isHere = [&](const auto& laid) { return laid.first == tiles[i] && laid.second->GetLayer() == link->GetLayer(); };
            if (std::ranges::any_of(paths, isHere)) throw std::runtime_error(fmt::format("the path {} runs into another", steps));
            paths.emplace_back(tiles[i], link);
        }
    }

    void MakeRoom(Tile& tile, const Entity& entity)
    {
        if (entity.IsExcludePiece() && entity.GetLayer() != Layer::PIECE) tile.RemoveEntity(Layer::PIECE);
        const IRect* rect = entity.As<IRect>();
        if (!rect) return;
        for (Tile* covered : level.GetRectAreaTiles(tile.X(), tile.Y(), rect->Width(), rect->Height()))
        {
            if (!covered) throw std::runtime_error(fmt::format("{} leaves the board", words.Write(entity)));
            if (covered != &tile) covered->RemoveEntity(entity.GetLayer());
        }
    }

    IGameController& level;
    SketchWords words;
    Legend legend = UsualLetters();
    std::map<char, int> legendLines; // of the letters that the sketch explains
    std::vector<std::vector<Row>> pictures{{}};
    size_t firstPicture = 0; // of those that are being drawn
    std::vector<Ref<Mission>> missions;
    std::vector<CameraDetailParameter> parts;
    bool needsGoal = true;
    std::vector<CreatorSelectionParameter> raining;
    std::vector<std::pair<Tile*, Ref<Entity>>> paths; // laid last, over what is drawn in their cells
};

class SketchWriter
{
public:
    explicit SketchWriter(const IGameController& level) : level(level), words(level.Initializer()) {}

    std::string Write()
    {
        text = fmt::format("moves {}\n", level.GetAllowedMove());
        WriteColors();
        for (const Ref<Mission>& mission : level.Missions())
            if (mission && mission->MissionEntity()) WriteGoal(*mission);
        WriteSettings();

        std::string board = Picture([&](const Tile& tile) { return GroundLetter(tile); });
        const auto addLayer = [&](const auto& phraseOf)
        {
            const std::string picture = Picture([&](const Tile& tile) { return LetterOf(phraseOf(tile)); });
            if (picture.find_first_not_of(".\n") != picture.npos) board += "layer\n" + picture;
        };
        for (const Layer layer : AllOf<Layer>())
            if (layer != Layer::PIECE && layer != Layer::CREATOR) addLayer([&](const Tile& tile) { return PhraseOf(tile, layer); });
        addLayer(GravityOf);
        return text + board;
    }

private:
    void WriteColors()
    {
        text += "colors";
        const auto& priorities =
            Ptr(level.GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE))->parameter.ColorPriorities;
        for (size_t color = 0; color < priorities.size(); ++color)
            if (priorities[color] != NormalPieceColorPriority::NONE)
                text += " " + words.Write(*words.ReadWord(fmt::format("piece:color={}", color))) +
                        (priorities[color] == NormalPieceColorPriority::HIGH ? "*" : "");
        text += "\n";
    }

    void WriteGoal(Mission& mission)
    {
        text += "goal ";
        for (const auto& [name, index] : GoalVerbs)
            if (index == mission.Index() && index != UsualVerb(words, *mission.MissionEntity())) text += fmt::format("{} ", name);

        const auto* pair = dynamic_cast<const EntityAndGoalParameter*>(&mission.GetParameter());
        text += words.Write(*mission.MissionEntity(), SketchWords::Use::Goal);
        if (pair && pair->Entity) text += " " + words.WriteWord(*pair->Entity);
        auto* goal = dynamic_cast<IGoal*>(&mission.GetParameter());
        if (goal && !goal->AutoCalculatedGoal()) text += fmt::format(" {}", goal->GoalCount());
        text += "\n";
    }

    void WriteSettings()
    {
        for (const Ref<GlobalSetting>& setting : level.GlobalSettings())
        {
            const auto& prototypes = level.Initializer().GlobalSettings();
            const auto usual =
                std::ranges::find_if(prototypes, [&](const Ref<GlobalSetting>& each) { return each->IsEqual(setting.Get()); });
            if (usual == prototypes.end()) continue;

            const GlobalSettingIndex index = setting->Index();
            if (const auto* spawn = dynamic_cast<const SpawnPieceGlobalSetting*>(setting.Get()))
                WriteRain(spawn->parameter, dynamic_cast<const SpawnConditionParameter&>((*usual)->GetParameter()));
            else if (index != GlobalSettingIndex::NORMAL_PIECE && index != GlobalSettingIndex::SCORE &&
                     index != GlobalSettingIndex::BOOSTER)
                if (const std::string fields = words.WriteFields(setting->GetParameter(), (*usual)->GetParameter()); !fields.empty())
                    text += fmt::format("set {}{}\n", InSmallLetters(NameOf(index)), fields);
        }
    }

    void WriteRain(const SpawnConditionParameter& record, SpawnConditionParameter usual)
    {
        const auto makesIt = [&](const Tile* tile)
        { return tile->HasCreator() && tile->GetEntity<Creator>()->IsSelected(*record.creatorEntity); };
        if (std::ranges::none_of(level.Tiles(), makesIt)) return;
        raining.push_back(record.creatorEntity);
        usual.maxCount = record.maxCount;
        usual.generateInterval = record.generateInterval;
        usual.creatorEntity = record.creatorEntity;
        text += fmt::format("rain {} {} {}{}\n", words.Write(*record.creatorEntity), record.maxCount, record.generateInterval,
                            words.WriteFields(record, usual));
    }

    std::string Picture(const std::function<char(const Tile&)>& letterOf) const
    {
        std::string picture;
        for (int y = level.Height() - 1; y >= 0; --y)
        {
            for (int x = 0; x < level.Width(); ++x) picture += letterOf(*level.GetTile(x, y));
            picture += "\n";
        }
        return picture;
    }

    /// The cell itself, and its creator and its piece.
    char GroundLetter(const Tile& tile)
    {
        Phrase phrases{tile.Visible()               ? ""
                       : tile.CanPassThroughPiece() ? "gap"
                                                    : "hole",
                       PhraseOf(tile, Layer::CREATOR), PhraseOf(tile, Layer::PIECE)};
        std::erase(phrases, "");
        if (phrases.empty() && tile.Piece()) return '"'; // which is drawn in another cell
        return LetterOf(fmt::format("{}", fmt::join(phrases, ", ")));
    }

    std::string PhraseOf(const Tile& tile, Layer layer) const
    {
        const Entity* entity = tile.GetEntity(layer);
        if (!entity || !entity->CanSerialize(tile)) return {};
        const auto* creator = entity->As<Creator>();
        Phrase made;
        for (const Ref<Entity>& each : raining)
            if (creator && creator->IsSelected(*each)) made.push_back(words.WriteWord(*each));
        return words.Write(*entity) + (creator && made.size() < raining.size() ? fmt::format(" makes={}", fmt::join(made, "+")) : "");
    }

    static std::string GravityOf(const Tile& tile)
    {
        std::string phrase = "falls";
        for (const Direction direction : tile.DropDirections()) phrase += " " + InSmallLetters(NameOf(direction));
        return phrase == "falls down" ? "" : phrase;
    }

    char LetterOf(const std::string& meaning)
    {
        if (meaning.empty()) return '.';
        for (const auto& [letter, known] : legend)
            if (known == meaning) return letter;
        for (char letter :
             std::string(1, char(std::toupper(meaning[0]))) + "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789acdefhijklmnqstuvwxz!$%&/()<>[]{};:_")
        {
            if (!legend.emplace(letter, meaning).second) continue;
            text += fmt::format("{} = {}\n", letter, meaning);
            return letter;
        }
        throw std::runtime_error("the level has more different things than there are letters");
    }

    const IGameController& level;
    SketchWords words;
    Legend legend = UsualLetters();
    std::vector<Ref<Entity>> raining;
    std::string text;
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
    const auto drawn = New<EditGameController>(CustomGameInitializer::Initializer(), nullptr);
    SketchReader(*drawn).Read(sketch);
    Json level = ParseJson(JsonSerializationManager::Save(*drawn));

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

std::string LevelSketch::FileToJson(const std::filesystem::path& file)
{
    const std::string text = Utf8Of(ReadFile(file));
    return text.starts_with('{') ? text : ToJson(text);
}

void LevelSketch::Load(IGameController& level, std::string_view sketch)
{
    SketchReader(level).Read(sketch);
    level.InitializeAfterLoad();
}

void LevelSketch::Load(IGameController& level, std::string_view sketch, std::vector<Ref<Mission>> goals)
{
    SketchReader(level, std::move(goals)).Read(sketch);
    level.InitializeAfterLoad();
}

std::string LevelSketch::Of(const IGameController& level) { return SketchWriter(level).Write(); }
