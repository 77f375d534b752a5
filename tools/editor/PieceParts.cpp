// The inspector's parts about the pieces that come into the board.
#include "match3/gimmicks/BossPiece.h"
#include "match3/matching/Creator.h"
#include "match3/model/GlobalSettings.h"
#include "match3/model/NormalPieceGlobalSetting.h"
#include "match3/model/SpawnPieceGlobalSetting.h"
#include "match3/play/Mission.h"
#include "tools/editor/EditInspectorUI.h"
#include "tools/editor/EditorPopups.h"

namespace Custom
{

using Q7NModule::Fennix::PanelRow;
using Parts = std::vector<EditInspectorUI::Part>;

// Builds inspector parts from the level's global settings and the game's lists of pieces. Each
// ListEntry looks up its setting and returns no parts where there is none; the last one walks
// through all settings instead, as several may be about spawning. Rows read and write the live
// setting, and a piece taken from a game's list is cloned before it enters the level, so the list
// stays as it was. Several parts start folded when the level makes no use of them, judged by its
// board, goals or weights.
template <class T> static Ref<T> Setting(const EditedLevel& level, GlobalSettingIndex index)
{
    return Ref<T>(level.Controller().GetGlobalSetting<T>(index));
}

// One name for each detail in the same order, so that the index of a choice is also the index into
// the details.
static std::vector<std::string> NamesIn(const std::vector<CreatorDetail>& details)
{
    std::vector<std::string> names;
    for (const CreatorDetail& detail : details) names.push_back(NameForMakers(detail));
    return names;
}

static bool IsOnBoard(const EditedLevel& level, EntityIndex index) { return level.Controller().GetEntityCount(index) > 0; }

// ---- the colours of new pieces

static const ListEntry colors(EditInspectorUI::Components, 100, [](const EditedLevel& level)
{
    const auto setting = Setting<NormalPieceGlobalSetting>(level, GlobalSettingIndex::NORMAL_PIECE);
    if (!setting) return Parts();
    GlobalSettingEditorUI part{"Colours", {}};
    // The label closure below refers to this list after the function has returned, so the list
    // must belong to the game and not to this call.
    const std::vector<std::string>& names = level.Game().ColorNames();
    // The level's list may be shorter than the game's list of colours, and a colour past its end
    // counts as NONE.
    const auto priorityOf = [setting](size_t color)
    {
        const std::vector<NormalPieceColorPriority>& all = setting->parameter.ColorPriorities;
        return color < all.size() ? all[color] : NormalPieceColorPriority::NONE;
    };
    for (size_t color = 0; color < names.size(); ++color)
    {
        // The index of the choice is cast straight to the enum and back, so the three words must
        // stand in the order of its numbers.
        const PanelRow row = PanelRow::Choice(names[color], {"NONE", "LOW", "HIGH"},
                                              level.Of<int>([=] { return int(priorityOf(color)); }, [=](int priority)
        {
            std::vector<NormalPieceColorPriority>& all = setting->parameter.ColorPriorities;
            // Grows the list just far enough: with two entries, setting colour 4 makes five, and
            // colours 2 and 3 get the number 0, the first choice.
            all.resize(std::max(all.size(), color + 1));
            all[color] = NormalPieceColorPriority(priority);
        }));
        // The label is a function, so the share is worked out again whenever it is asked for. A
        // ratio of 0.25 reads "25.00 %", and one that is not finite reads as 0.
        part.rows.push_back(row.Named([=, &names]
        {
            const float share = setting->GetRatio(DynamicDifficulty::NORMAL, priorityOf(color));
            return fmt::format("{}, {:.2f} %", names[color], std::isfinite(share) ? 100 * share : 0);
        }));
    }
    return Parts{{InspectorTab::Pieces, std::move(part), GlobalSettingIndex::NORMAL_PIECE}};
});

// ---- what machines throw

static const ListEntry spreader(EditInspectorUI::Components, 110, [](const EditedLevel& level)
{
    const auto setting = Setting<SpreaderGlobalSetting>(level, GlobalSettingIndex::PIECE_SPREADER);
    if (!setting) return Parts();
    const std::vector<CreatorDetail>& details = level.Game().SpreaderEntities();
    // Reads the setting each time, because the setters below put a new piece in place of the old
    // one.
    const auto spread = [setting] { return setting->parameter.entity; };
    const auto same = std::ranges::find_if(details, [&](const CreatorDetail& one) { return one.entity->CompareTo(spread().Get()) == 0; });
    // Looked up once and then held by the row. It is -1, which points at no entry, when no piece
    // in the list compares equal to the level's.
    const auto chosen = std::make_shared<int>(same == details.end() ? -1 : int(same - details.begin()));
    GlobalSettingEditorUI part{"What machines throw", {}, !IsOnBoard(level, EntityIndex::PERMANENT_PIECE_SPREADER)};
    part.rows.push_back(PanelRow::Choice("Piece", NamesIn(details),
                                         {[chosen] { return *chosen; },
                                          [=, &details, inspector = Weak<EditInspector>(&level.Inspector), redraw = level.Redraw](int index)
    {
        *chosen = index;
        const Ref<Entity>& offered = details[size_t(index)].entity;
        // Leaves before the level is marked or redrawn, so choosing the same kind again is no
        // change.
        if (spread() && spread()->Index() == offered->Index()) return; // it keeps its colour
        setting->parameter.entity = offered->Clone();
        // This row's pair does not go through level.Of, so it marks the level itself.
        inspector->SetModified(true);
        // The colour row depends on the kind of piece and has to be built anew for the new one.
        redraw();
    }}));
    if (spread() && spread()->As<IColor>())
    {
        std::vector<std::string> names = level.Game().ColorNames();
        // One past the last colour, and so the index of "Random" once it is added: with five
        // colours it is 5. The names are copied above because the game's own list must not gain
        // this entry.
        const int random = int(names.size());
        names.emplace_back("Random");
        part.rows.push_back(PanelRow::Choice("Colour", names,
                                             level.Of<int>(
                                                 [=]
        {
            const IColor* colored = spread()->As<IColor>();
            // The piece is looked up again on each call, so the row still has an answer if it no
            // longer has a colour. The null test must stay first.
            return !colored || colored->Color() == ColorIndex::RANDOM ? random : colored->Color().Value();
        }, [=](int color)
        {
            const Ref<Entity> piece = spread()->Clone(); // a level that was never saved has the one of the game's list
            // The index of "Random" is not a colour number and has to be translated before the
            // others are used as they are.
            if (IColor* colored = piece->As<IColor>()) colored->SetColor(color == random ? ColorIndex::RANDOM : ColorIndex(color));
            setting->parameter.entity = piece;
        })));
    }
    else part.rows.push_back(PanelRow::Choice("Colour", {"NONE"}, {[] { return 0; }, [](int) {}}));
    return Parts{{InspectorTab::Pieces, std::move(part), GlobalSettingIndex::PIECE_SPREADER}};
});

// ---- what mystery pieces turn into

/// Null for a piece that the level's file has not.
static int* ProbabilityOf(MysteryParameter& mystery, const Ref<Entity>& piece)
{
    // The pointer leads into the vector and is good only until an entry is added, so callers use
    // it at once. Entries without a piece are passed over, and the first match wins.
    for (MysteryProbability& entry : mystery.generatableEntities)
        if (entry.entity && entry.entity->CompareTo(piece.Get()) == 0) return &entry.probability;
    return nullptr;
}

static const ListEntry mystery(EditInspectorUI::Components, 120, [](const EditedLevel& level)
{
    const auto setting = Setting<MysteryGlobalSetting>(level, GlobalSettingIndex::MYSTERY);
    if (!setting) return Parts();
    GlobalSettingEditorUI part{"Mystery pieces turn into", {}};
    // Every piece in the game's list gets a slider, including those the level has no entry for;
    // they read as 0 and showing them adds nothing to the level.
    for (const auto& [name, piece] : level.Game().MysteryEntities())
        part.rows.push_back(EditedLevel::IntSlider(name, level.Of<int>(
                                                             [=]
        {
            const int* weight = ProbabilityOf(setting->parameter, piece);
            return weight ? *weight : 0;
        }, [=](int weight)
        {
            // An entry is added only when a slider is first moved. One set back to 0 keeps its
            // entry with weight 0 and is not removed.
            if (int* former = ProbabilityOf(setting->parameter, piece)) *former = weight;
            else setting->parameter.generatableEntities.emplace_back(piece->Clone(), weight);
        })));
    // Entries with weight 0 count as unused, so a part whose weights have all been set back to 0
    // starts folded.
    part.isFolded = std::ranges::none_of(setting->parameter.generatableEntities,
                                         [](const MysteryProbability& entry) { return entry.probability >= 1; });
    return Parts{{InspectorTab::Pieces, std::move(part), GlobalSettingIndex::MYSTERY}};
});

// ---- time bombs

static const ListEntry timeBomb(EditInspectorUI::Components, 130, [](const EditedLevel& level)
{
    const auto setting = Setting<TimeBombGlobalSetting>(level, GlobalSettingIndex::TIME_BOMB);
    if (!setting) return Parts();
    // The row refers to a field inside the setting. The local reference ends with this call, so
    // the level must keep the setting alive while the panel is in use.
    return Parts{{InspectorTab::Pieces,
                  {"Time bombs", {PanelRow::Value<int>("Moves at first", level.Of(setting->parameter.creationTimeCount))}},
                  GlobalSettingIndex::TIME_BOMB}};
});

// ---- the boss

static const ListEntry boss(EditInspectorUI::Components, 140, [](const EditedLevel& level)
{
    const auto setting = Setting<BossGlobalSetting>(level, GlobalSettingIndex::BOSS);
    if (!setting) return Parts();
    // Must match the order of the four words in "Comes from", since the index of the choice picks
    // from this array: 2 is LEFT. The enum's own numbers play no part.
    static constexpr std::array directions{Direction::UP, Direction::DOWN, Direction::LEFT, Direction::RIGHT};
    BossGlobalSettingParameter& parameter = setting->parameter;
    // A goal may be null or have no entity, so both are tested before the cast. The part starts
    // open only when some goal is a boss.
    const bool isGoal = std::ranges::any_of(level.Controller().Missions(), [](const Ref<Mission>& mission)
    { return mission && mission->MissionEntity() && mission->MissionEntity()->As<BossPiece>(); });
    return Parts{{InspectorTab::Pieces,
                  {"Boss",
                   {PanelRow::Value<int>("Health", level.Of(parameter.health)),
                    PanelRow::Switch("Comes without a goal", level.Of(parameter.spawnEvenIfNotInMission)),
                    PanelRow::Choice("Comes from", {"UP", "DOWN", "LEFT", "RIGHT"},
                                     level.Of<int>(
                                         [&parameter]
    {
        // A direction that is not among the four gives -1, so the row shows none as chosen.
        const auto* found = std::ranges::find(directions, parameter.spawnDirection);
        return found == directions.end() ? -1 : int(found - directions.begin());
    }, [&parameter](int index) { parameter.spawnDirection = directions[size_t(index)]; })),
                    PanelRow::Value<int>("Moves every", level.Of(parameter.moveInterval)),
                    PanelRow::Value<int>("Tiles a move", level.Of(parameter.moveTiles)),
                    PanelRow::Value<int>("Attacks every", level.Of(parameter.abilityInterval)),
                    PanelRow::Value<int>("Tiles an attack", level.Of(parameter.abilityTargetTileCount)),
                    PanelRow::Choice("Attacks with", NamesIn(level.Game().BossAttackEntities()), level.Of(parameter.attackEntityIndex)),
                    PanelRow::Value<int>("Of these at most", level.Of(parameter.maxAttackEntityOnScreen)),
                    EditedLevel::IntSlider("Turns", level.Of(parameter.directionChangeProbability))},
                   !isGoal},
                  GlobalSettingIndex::BOSS}};
});

// ---- what falls in, and how often

static bool CanCreate(const EditedLevel& level, const Entity& entity)
{
    // A changer on the board is enough for climbers, even if no tile has a creator that is set to
    // make them.
    if (entity.Index() == EntityIndex::CLIMBER_PIECE && IsOnBoard(level, EntityIndex::CLIMBER_CHANGER)) return true;
    return std::ranges::any_of(level.Controller().Tiles(), [&](const Tile* tile)
    {
        // Tiles without a creator give null here and are passed over.
        const Creator* creator = tile->GetEntity<Creator>();
        return creator && creator->IsSelected(entity);
    });
}

static const ListEntry spawns(EditInspectorUI::Components, 150, [](const EditedLevel& level)
{
    Parts parts;
    for (const Ref<GlobalSetting>& each : level.Controller().GlobalSettings())
    {
        // The cast gives null for settings of other types, which the loop then skips.
        const Ref<SpawnPieceGlobalSetting> setting(dynamic_cast<SpawnPieceGlobalSetting*>(each.Get()));
        if (!setting) continue;
        SpawnConditionParameter& parameter = setting->parameter;
        const auto& details = level.Game().CreatorEntities();
        // Matched by IsValidCreation and not by equality. A setting without a creatorEntity
        // matches nothing and ends in the warning below.
        const auto detail = std::ranges::find_if(details, [&](const CreatorDetail& one)
        { return parameter.creatorEntity && one.entity->IsValidCreation(*parameter.creatorEntity); });
        if (detail == details.end())
        {
            Q7NLogger::LogWarning("CreatorDetail NOT EXIST: {0}", parameter.creatorEntity ? parameter.creatorEntity->ToString() : "");
            continue;
        }
        // Reached only with a creatorEntity, since the search matches nothing without one; the
        // dereference for CanCreate relies on that. The part starts folded when nothing on the
        // board can make the piece, but its values can still be edited.
        parts.push_back(
            {InspectorTab::Falls,
             {NameForMakers(*detail),
              {PanelRow::Info([name = detail->name] { return "특수 장치 등장 확률 설정: " + name; }),
               PanelRow::Value<int>("At least", level.Of(parameter.minCount)),
               PanelRow::Value<int>("At most", level.Of(parameter.maxCount)),
               PanelRow::Value<int>("Every … moves", level.Of(parameter.generateInterval)),
               PanelRow::Value<int>("A move", level.Of(parameter.spawnCountPerTurn)),
               level.FloatSlider("Share of the board", parameter.maxRate), level.FloatSlider("Chance", parameter.spawnProbability)},
              !CanCreate(level, *parameter.creatorEntity)},
             GlobalSettingIndex::SPAWN_PIECE});
    }
    return parts;
});

}
