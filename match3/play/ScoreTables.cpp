/*
 * Supplies the numbers for scoring from three JSON tables: points for entity kinds, difficulty of
 * missions, and single variables. The tables are statics of this file, filled by the Load methods
 * at start and read by the getters afterwards. GetEntityScore, GetMissionScore and GetValue give
 * the lowest float while their table does not count as loaded, whereas GetScore works with the
 * rows it has.
 */
#include "match3/play/ScoreTables.h"

#include "engine/core/OrderedMap.h"
#include "engine/core/Program.h"
#include "engine/core/Words.h"
#include "engine/resources/Resources.h"
#include "foundation/logging/Debugger.h"
#include "match3/model/EntityCalculator.h"
#include "match3/model/IGameController.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/MissionKinds.h"

using namespace Engine;

namespace Gildrake
{

using Q7NPlatform::Diagnostics::Debugger;

struct EntityScores_Match3
{
    DESCRIBE_RECORD(EntityScores_Match3, EntityIndex, DifficultyPoint, DestroyScore, HitScore, CreateScore)
    Gildrake::EntityIndex EntityIndex{};
    float DifficultyPoint = 0;
    int DestroyScore = 0, HitScore = 0, CreateScore = 0;
};

struct MissionScores_Match3
{
    // The mission is not listed, so it is not looked for in the JSON; MakeMission supplies it.
    DESCRIBE_RECORD(MissionScores_Match3, MissionIndex, EntityIndex1, EntityIndex2, DifficultyPoint)
    Gildrake::MissionIndex MissionIndex{};
    EntityIndex EntityIndex1{}, EntityIndex2{};
    float DifficultyPoint = 0;
    Ref<Mission> mission; // what the row is about, made when it is first needed
};

struct ScoreVariables_Match3
{
    DESCRIBE_RECORD(ScoreVariables_Match3, Key, Value)
    ScoreVariableKey Key{};
    float Value = 0;
};

/// A table that is read once, row by row: the rows before a damaged one stay, but the table then does not count as loaded.
template <class Row> struct Table
{
    std::vector<Row> rows;
    bool isLoaded = false;

    void Load(const char* path, std::string_view missing, void (*logError)(std::string_view) = Log::Error)
    {
        // The flag is set after the last row, so a missing or damaged table is read again from its
        // beginning on the next call, while a complete one is left alone.
        if (isLoaded) return;
        if (!Resources::Load<TextAsset>(path).Get())
        {
            logError(missing);
            return;
        }
        rows.clear();
        Guard([&]
        {
            const Json table = ParseJson(Resources::ReadText(path));
            if (!table.is_array()) throw JsonError(fmt::format("{} is no list", path));
            for (const Json& text : table.get_array())
            {
                Row row;
                FromJson(row, WithKnownKeys(text));
                rows.push_back(std::move(row));
            }
            isLoaded = true;
        });
    }

    /// Keys may be written in another case than the fields.
    static Json WithKnownKeys(Json row)
    {
        if (!row.is_object()) return row;
        JsonObject& members = row.get_object();
        for (const Field& field : DescriptionOf<Row>().fields)
        {
            // The exact spelling wins. A row that has just "entityindex" gains an "EntityIndex"
            // with the same value and keeps the old member too.
            if (members.contains(field.name)) continue;
            auto isField = [&](const auto& member) { return IsSameWord(member.key(), field.name); };
            const auto found = std::ranges::find_if(members, isField);
            // The value is copied before it is added, since adding a member may move the others in
            // memory.
            if (found != members.end()) members.emplace(field.name, Json(found->value()));
        }
        return row;
    }
};

static Table<EntityScores_Match3> entityScores;
static OrderedMap<EntityIndex, EntityScores_Match3> entityScoreOf; // the last row of each kind
static Table<MissionScores_Match3> missionScores;
static Table<ScoreVariables_Match3> scoreVariables;

// Stands below the tables because statics in one file are initialized in the order of their
// definition.
static const AtStart loadsTheTables(StartStage::AfterFirstScene, LoadScoreTables);

void LoadScoreTables()
{
    EntityScoreManager::Load();
    MissionScoreManager::Load();
    ScoreVariableManager::Load();
}

// ---- entities

void EntityScoreManager::Load()
{
    entityScores.Load("Ostrevin/EntityScores_Match3", "Not Found Ostrevin/EntityScores_Match3. Please Download EntityScores_Match3",
                      Debugger::LogError);
    // A later row replaces an earlier one of the same kind. Rows read before a damaged one are
    // entered as well, so GetScore can answer from part of a table.
    for (const EntityScores_Match3& row : entityScores.rows) entityScoreOf[row.EntityIndex] = row;
}

bool EntityScoreManager::IsLoaded() { return entityScores.isLoaded; }

int EntityScoreManager::GetScore(EntityIndex key, ScoreType scoreType)
{
    const EntityScores_Match3* row = entityScoreOf.Find(key);
    // A kind without a row scores like a normal piece: if that row gives 10 for DestroyScore, so
    // does the kind. If that row is absent too, the score is 0 and an error is logged.
    if (!row) row = entityScoreOf.Find(EntityIndex::NORMAL_PIECE);
    if (!row)
    {
        Debugger::Error(
            fmt::format("Missing {} of <color=lime>{}</color>. Please renew EntityScores_Match3.", NameOf(scoreType), NameOf(key)));
        return 0;
    }
    switch (scoreType)
    {
    case ScoreType::DestroyScore: return row->DestroyScore;
    case ScoreType::HitScore: return row->HitScore;
    case ScoreType::CreateScore: return row->CreateScore;
    default: return 0;
    }
}

float EntityScoreManager::GetEntityScore(const std::vector<Tile*>& tiles)
{
    if (!IsLoaded()) return std::numeric_limits<float>::lowest();
    // Each kind that occurs counts once, however often it is there: kinds worth 1.5 and 2, present
    // ten times and once, give 3.5.
    float sum = 0;
    for (const auto& [kind, row] : entityScoreOf)
        if (EntityCalculator::CalculateEntityCount(tiles, kind) >= 1) sum += row.DifficultyPoint;
    return sum;
}

// ---- missions

void MissionScoreManager::Load()
{
    missionScores.Load("Ostrevin/MissionScores_Match3", "Not Found Ostrevin/MissionScores_Match3. Please Download MissionScores_Match3");
}

bool MissionScoreManager::IsLoaded() { return missionScores.isLoaded; }

static Ref<Mission> MakeMission(const MissionScores_Match3& row, IGameController& controller)
{
    const auto& templates = controller.Initializer().MissionTemplates();
    const auto prototype = templates.find(row.MissionIndex);
    if (prototype == templates.end()) throw std::out_of_range(fmt::format("the game has no mission {}", NameOf(row.MissionIndex)));
    // A clone, so that the entities set below do not change the game's template.
    Ref<Mission> mission = prototype->second->Clone();
    mission->SetMissionEntity(controller.CreateEntity(row.EntityIndex1));
    if (auto* merge = dynamic_cast<MergeSpecialPieceMission*>(mission.Get()))
        merge->parameter.Entity = controller.CreateEntity(row.EntityIndex2);
    return mission;
}

float MissionScoreManager::GetMissionScore(IGameController& controller)
{
    if (!IsLoaded()) return std::numeric_limits<float>::lowest();
    return Guard([&]
    {
        // The search below dereferences the mission of the rows it compares, so all of them are
        // made first. They stay in the static table and serve later calls too.
        for (MissionScores_Match3& row : missionScores.rows)
            if (!row.mission.Get()) row.mission = MakeMission(row, controller);

        float sum = 0;
        for (const Ref<Mission>& mission : controller.Missions())
        {
            if (!mission.Get()) continue;
            // The first row that compares equal is taken, and a mission without one adds nothing.
            auto isMission = [&](const MissionScores_Match3& other) { return other.mission->CompareTo(mission.Get()) == 0; };
            const auto row = std::ranges::find_if(missionScores.rows, isMission);
            if (row != missionScores.rows.end()) sum += row->DifficultyPoint * float(mission->GetInitialGoalCount());
        }
        // Difficulty per allowed move: goals of 20 at 0.5 points and 10 at 1 point sum to 20,
        // which over 25 moves gives 0.8.
        return sum / float(controller.GetAllowedMove());
    });
}

// ---- variables

void ScoreVariableManager::Load()
{
    scoreVariables.Load("Ostrevin/ScoreVariables_Match3",
                        "Not Loaded Ostrevin/ScoreVariables_Match3. Please Download ScoreVariables_Match3");
}

bool ScoreVariableManager::IsLoaded() { return scoreVariables.isLoaded; }

float ScoreVariableManager::GetValue(ScoreVariableKey key)
{
    if (!IsLoaded()) return std::numeric_limits<float>::lowest();
    return Guard([&]
    {
        const auto& rows = scoreVariables.rows;
        // Searching from the end lets the last row of a key win, as with the entity scores.
        const auto row = std::find_if(rows.rbegin(), rows.rend(), [&](const ScoreVariables_Match3& other) { return other.Key == key; });
        if (row == rows.rend()) throw std::out_of_range(fmt::format("ScoreVariables_Match3 has no {}", NameOf(key)));
        return row->Value;
    });
}

}
