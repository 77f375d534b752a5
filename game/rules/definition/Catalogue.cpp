/*
 * Builds the lists of ready-made entities and missions from which levels, creators and the editor
 * choose. Templates() and Palette() take a Details list, the type that Creators() returns, and
 * build their creator entities around it. Creators(), Templates(), Palette() and Missions() put in
 * their hand-written entries first and then go through BlockerKind::All, so a blocker described in
 * its own .cpp joins them without a change here. The functions keep no state between calls: the
 * hand-written entities are made anew each time, while those from a BlockerKind are taken as the
 * kind holds them.
 */
#include "game/rules/definition/Catalogue.h"

#include "game/rules/blockers/CarouselRectEntity.h"
#include "game/rules/blockers/CustomAbsorbPiece.h"
#include "game/rules/blockers/CustomCapturePiece.h"
#include "game/rules/blockers/CustomChangeColorBlockerPiece.h"
#include "game/rules/blockers/CustomCollectColorPiece.h"
#include "game/rules/blockers/CustomColorBlockerPiece.h"
#include "game/rules/blockers/CustomDestroyWithMovableBlockerPiece.h"
#include "game/rules/blockers/CustomDirectionClearBlockerPiece.h"
#include "game/rules/blockers/CustomFillColorPiece.h"
#include "game/rules/blockers/CustomFixedBlockerPiece.h"
#include "game/rules/blockers/CustomFixedColorBlockerPiece.h"
#include "game/rules/blockers/CustomFixedResistancePiece.h"
#include "game/rules/blockers/CustomFixedSpecialBlockerPiece.h"
#include "game/rules/blockers/CustomFixedSpecialRectBlockerPiece.h"
#include "game/rules/blockers/CustomGroupBlockerPiece.h"
#include "game/rules/blockers/CustomMovableBlockerPiece.h"
#include "game/rules/blockers/CustomMovableSpecialBlockerPiece.h"
#include "game/rules/blockers/CustomMovableTurnInvincibleBlockerPiece.h"
#include "game/rules/blockers/CustomPermanentBlockerPiece.h"
#include "game/rules/blockers/CustomPermanentRechargeableBlockerPiece.h"
#include "game/rules/blockers/CustomRegenerateBlockerPiece.h"
#include "game/rules/blockers/CustomResistanceBlocker.h"
#include "game/rules/blockers/CustomTurnOnPiece.h"
#include "game/rules/definition/BlockerKind.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/rules/definition/CustomMissions.h"
#include "game/rules/overlays/CustomCaptureLock.h"
#include "game/rules/overlays/CustomCollectColorLock.h"
#include "game/rules/overlays/CustomCollectEntityLock.h"
#include "game/rules/overlays/CustomDurableCover.h"
#include "game/rules/overlays/CustomNormalShade.h"
#include "game/rules/overlays/CustomPassableBlockerLock.h"
#include "game/rules/overlays/CustomPuzzle.h"
#include "game/rules/overlays/CustomRollUp.h"
#include "game/rules/overlays/CustomSpread.h"
#include "game/rules/pieces/HitCountPieces.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/rules/spreaders/CustomPermanentNormalPieceSpreader.h"
#include "game/rules/spreaders/CustomPermanentPieceSpreader.h"
#include "game/rules/spreaders/CustomSpecialHitAdjacentPieceSpreader.h"
#include "game/rules/treasures/CustomClimbingTreasurePiece.h"
#include "game/rules/treasures/CustomDestroyWithSpreadTreasurePiece.h"
#include "game/rules/treasures/CustomTreasureGoal.h"
#include "game/rules/treasures/CustomTreasurePiece.h"
#include "match3/blockers/TurnChangeBlockers.h"
#include "match3/matching/Creator.h"
#include "match3/model/TileModifiers.h"
#include "match3/model/WallsAndDummies.h"

namespace Custom
{

using Oven = CustomPermanentBlockerPiece::TYPE;
using Cover = CustomDurableCover::Type;
using Shade = CustomNormalShade::Type;
using Cake = CustomHitAllPiece::TYPE;
using Sweet = CustomMovableBlockerPiece::TYPE;
using Pudding = CustomTreasurePiece::TYPE;
using Strip = CustomRollUp::EntityType;
using Apple = CustomSquareExplosionPiece::Type;
using JamSize = CustomFillColorPiece::RectType;
using JamColor = CustomFillColorPiece::ColorFindType;
using Spawner = CustomDestroyWithMovableBlockerPiece::SpreadType;
using IceCream = CustomPassableBlockerLock::TYPE;
using Switch = CustomTurnOnPiece::Type;
using CaptureSize = CustomCaptureLock::TYPE;
using Goal = CustomTreasureGoal::TYPE;
using Machine = CustomPermanentPieceSpreader::TYPE;
using enum LineDirection;

// AnyColor is RANDOM, which is not the same value as ColorIndex::ALL. Some goals in Missions()
// name ALL where the palette offers AnyColor, so the two must not be swapped for one another.
static constexpr ColorIndex AnyColor = ColorIndex::RANDOM, Red = CustomColorIndex::RED, Yellow = CustomColorIndex::YELLOW,
                            Green = CustomColorIndex::GREEN, Blue = CustomColorIndex::BLUE, Purple = CustomColorIndex::PURPLE,
                            Orange = CustomColorIndex::ORANGE;

// ---- what is made in play. The names are the level editor's

Catalogue::Details Catalogue::Creators()
{
    // An entry holds the name, the entity, a number and the sprite. The order matters to whoever
    // shows the list: these entries keep their places, and what the blocker kinds add comes after
    // them.
    Details creators{
        {"싱커 (푸딩)", New<CustomTreasurePiece>(Pudding::R1X1), 1, "pudding_m"},
        {"레인보우", New<CustomRainbowPiece>(0), 2, "block_rainbow"},
        {"라인 (세로)", New<CustomLinePiece>(VERTICAL), 2, "block_line_vertical"},
        {"라인 (가로)", New<CustomLinePiece>(HORIZONTAL), 2, "block_line_horizontal"},
        {"폭탄", New<CustomBombPiece>(), 2, "block_bomb"},
        {"로켓", New<CustomFlyAwayPiece>(), 2, "block_missile"},
        {"블로커: 초콜릿", New<CustomMovableBlockerPiece>(1, Sweet::Chocolate), 2, "chocoEgg_m"},
        {"블로커: 도넛 ", New<CustomMovableBlockerPiece>(2, Sweet::Donut), 2, "doughnut_m"},
        {"블로커: 쿠키 ", New<CustomMovableBlockerPiece>(3, Sweet::Cookie), 2, "cookie_m"},
        {"스페셜 블로커: 머핀", New<CustomMovableSpecialBlockerPiece>(1), 2, "movable_special_blocker_piece"},
        {"스페셜 블로커: 머핀 하드", New<CustomMovableSpecialBlockerPiece>(2), 2, "movable_special_blocker_piece_hard"},
        {"스포너: 도넛박스", New<CustomDestroyWithMovableBlockerPiece>(2, 1, Spawner::Donut), 2, "DonutBox_m"},
        {"스포너: 딸기초코분수", New<CustomDestroyWithMovableBlockerPiece>(2, 1, Spawner::SpecialShade), 2, "SPECIAL_SHADE_fontaine_m"},
        {"저항 블로커 (프레첼)", New<CustomResistanceBlocker>(2), 2, "ResistnaceMoveableBlocker_m"},
        {"케이크 스탠드 (닫힘)", New<CustomMovableTurnInvincibleBlockerPiece>(1, true), 2, "regenerate_blocker_01"},
        {"케이크 스탠드 (열림)", New<CustomMovableTurnInvincibleBlockerPiece>(1, false), 2, "regenerate_blocker_06"},
        {"슬러시", New<CustomAbsorbPiece>(), 2, "absorb_white"},
    };
    // A kind joins only if it names a sprite in rains. It then needs at least one word, since
    // words.at(0) throws on an empty list, and a prototype or a palette, since Prototype() falls
    // back on palette.at(0). Of several words only the first is used, so a kind with three looks
    // still adds one creator entry, with the same number 2 as nearly all those above.
    for (const BlockerKind& kind : BlockerKind::All.Answers())
        if (!kind.rains.empty()) creators.push_back({std::string(kind.words.at(0).text), kind.Prototype(), 2, std::string(kind.rains)});
    return creators;
}

// Blocker kinds are not asked here, unlike in Creators(). A kind that should come out of a
// spreader has to be added to this list by hand. The entries name no sprite, so that field keeps
// its default.
Catalogue::Details Catalogue::Spreaders()
{
    return {
        {"Normal Piece", New<CustomNormalPiece>(AnyColor), 1},
        {"Bomb Piece", New<CustomBombPiece>(), 1},
        {"Line Piece: Random", New<CustomLinePiece>(RANDOM), 1},
        {"Line Piece: Vertical", New<CustomLinePiece>(VERTICAL), 1},
        {"Line Piece: Horizontal", New<CustomLinePiece>(HORIZONTAL), 1},
        {"Rainbow Piece", New<CustomRainbowPiece>(0), 1},
        {"Movable Blocker 1", New<CustomMovableBlockerPiece>(1, Sweet::Chocolate), 1},
        {"Movable Blocker 2", New<CustomMovableBlockerPiece>(2, Sweet::Donut), 1},
        {"FlyAwayPiece", New<CustomFlyAwayPiece>(), 1},
    };
}

// Lines appear here once for each direction and never as RANDOM, so whoever picks an entry has
// also picked the direction. The rainbow piece is left out, though Spreaders() and Mysteries()
// both have it.
Catalogue::Details Catalogue::SpecialPieces()
{
    return {
        {"Bomb Piece: Random", New<CustomBombPiece>(), 1},
        {"Line Piece - Vertical", New<CustomLinePiece>(VERTICAL), 1},
        {"Line Piece - Horizontal", New<CustomLinePiece>(HORIZONTAL), 1},
        {"FlyAway Piece", New<CustomFlyAwayPiece>(), 1},
    };
}

// One line piece with a RANDOM direction covers both directions here, where SpecialPieces() has
// two entries. The pairs carry just a name and an entity, without the number that Details entries
// have.
Catalogue::Named<Entity> Catalogue::Mysteries()
{
    return {{"Line Piece", New<CustomLinePiece>(RANDOM)},
            {"Bomb Piece", New<CustomBombPiece>()},
            {"Flyaway Piece", New<CustomFlyAwayPiece>()},
            {"Rainbow Piece", New<CustomRainbowPiece>(0)}};
}

// ---- prototypes

/// Stands for the framework's kinds that this game does not use: old levels may still name them.
static Ref<Entity> DummyEntity()
{
    // Made anew on each call, so the indices in Templates() that get a dummy do not share one
    // object. It has no colour, and the lowest int as display type sets it apart from an ordinary
    // NormalPiece.
    auto piece = New<NormalPiece>(ColorIndex::NONE);
    piece->SetDisplayType(std::numeric_limits<int>::min());
    return piece;
}

// Filled in three steps whose order decides who wins an index: the pieces named here, then dummies
// where nothing stands yet, then the blocker kinds, which replace whatever they find. The creators
// are handed to both creator templates, so these know the same choices as the creator in Palette()
// if the caller passes the same list to both.
std::map<EntityIndex, Ref<Entity>> Catalogue::Templates(const Details& creators)
{
    using enum EntityIndex;
    // The keys are written by hand beside the entities, and nothing here compares them with
    // Entity::Index(). Whoever changes an entity must keep its key in step. Most blockers are
    // missing from this list because they come from BlockerKind::All below.
    std::map<EntityIndex, Ref<Entity>> templates{
        {NORMAL_PIECE, New<CustomNormalPiece>(AnyColor)},
        {LINE_PIECE, New<CustomLinePiece>(RANDOM)},
        {BOMB_PIECE, New<CustomBombPiece>()},
        {FLY_AWAY_PIECE, New<CustomFlyAwayPiece>()},
        {RAINBOW_PIECE, New<CustomRainbowPiece>(0)},
        {DEFAULT_CREATOR, New<DefaultCreator>(creators)},
        {CREATOR_PIECE, New<CreatorPiece>(creators)},
        {TILE_MODIFIER, New<TileModifier>(false, false)},
        {DROP_DIRECTION_MODIFIER, New<DropDirectionModifier>(Direction::DOWN)},
        {DUMMY, New<DummyPiece>()},
    };
    // emplace does not touch an index that is already taken, so a piece named above keeps its
    // place even if its index is also listed here. With an entry, looking up one of these indices
    // gives a harmless piece to work with instead of no result.
    for (const EntityIndex unused : {ADD_MOVE_PIECE,
                                     BLOCKER_LOCK,
                                     CHAMELEON_PIECE,
                                     CHANGE_COLOR_PANEL,
                                     CLIMBER_CHANGER,
                                     CLIMBER_PIECE,
                                     CLOCKWISE_CONVEYOR,
                                     COUNTER_CLOCKWISE_CONVEYOR,
                                     CREATE_SPECIAL_PIECE_PANEL,
                                     CROSS_EXPLOSION_PIECE,
                                     CROSS_PIECE,
                                     EAT_COLOR_PIECE,
                                     ENTRANCE_PORTAL,
                                     EXIT_PORTAL,
                                     FIXED_CHANGEABLE_LOCK,
                                     FIXED_MATCH_LOCK,
                                     FLY_AWAY_BLOCKER_PIECE,
                                     FOLLOWER_BLOCKER_PIECE,
                                     FOLLOWER_GOAL,
                                     FOLLOWER_RECEIVER_PIECE,
                                     FOLLOWER_SENDER_PIECE,
                                     GENERATE_GROW_PIECE,
                                     GROW_PIECE,
                                     MAKE_DURABLE_COVER_PANEL,
                                     MAKE_GROW_PIECE,
                                     MIXED_BLOCKER_PIECE,
                                     MOVABLE_CAPTURE_LOCK,
                                     MOVABLE_MATCH_LOCK,
                                     MYSTERY_PIECE,
                                     NORMAL_CONVEYOR,
                                     PASS_THROUGH_BLOCKER,
                                     PASS_THROUGH_MATCH_LOCK,
                                     PERMANENT_ROAD,
                                     PROPAGATE_PIECE,
                                     REMOVABLE_ROAD,
                                     RIGHT_WALL,
                                     SHORT_CROSS_PIECE,
                                     SWITCH_PANEL,
                                     TIME_BOMB_PIECE,
                                     TOP_WALL,
                                     UNMOVABLE_MATCH_LOCK})
        templates.emplace(unused, DummyEntity());
    // Assigns with [] where the dummies used emplace, so a kind replaces a dummy. If a new kind
    // had the index GROW_PIECE, its prototype would take the place of the dummy without the list
    // above being changed. This must stay the last step. Should two kinds have prototypes with the
    // same index, the later one remains. The key comes from the prototype itself, not from the
    // number under which the kind was registered.
    for (const BlockerKind& kind : BlockerKind::All.Answers()) templates[kind.Index()] = kind.Prototype();
    return templates;
}

// ---- the editor's palette

struct PaletteMaker
{
    // Grows in the order of the calls, and that order is the order of the palette. An entry put in
    // the middle moves all later ones along by one.
    std::vector<Ref<Entity>> entries;

    // The fold over the comma runs from left to right, so the entities are stored in the order in
    // which they are written, whatever order their New calls run in. Different entity classes may
    // be mixed in one call, as each argument is converted to Ref<Entity> by itself.
    void Add(const auto&... entities) { (entries.push_back(entities), ...); }
    // Fills cells with separate BlankModifier objects, one for each. Blank(3) adds three, and a
    // count of zero or less adds none.
    void Blank(int count = 1)
    {
        while (count-- > 0) Add(New<BlankModifier>());
    }

    /// One for each first argument; the further ones are the same for all.
    template <class Kind> void Each(const auto& firsts, auto... rest)
    {
        // The further arguments are passed on as they are and not moved, because the next round
        // needs them again. Each<CustomMovableBlockerPiece>(upTo2, Sweet::Donut) makes (1, Donut)
        // and then (2, Donut).
        for (const auto& first : firsts) Add(New<Kind>(first, rest...));
    }
};

// The sequence of statements is the layout: entries follow one another and Blank() leaves gaps
// between the groups. Adding or removing an entry shifts everything behind it, unless a blank is
// taken away or put in to make up for it.
std::vector<Ref<Entity>> Catalogue::Palette(const Details& creators)
{
    PaletteMaker palette;
    // Six definite colours, for the entities that are offered only in a fixed colour. allColors
    // has the same ones in the same order, with AnyColor in front, so it yields seven entries.
    constexpr std::array colors{Red, Yellow, Green, Blue, Purple, Orange};
    constexpr std::array allColors{AnyColor, Red, Yellow, Green, Blue, Purple, Orange};
    // The upper bound of iota is not part of the range: upTo2 gives 1 and 2, upTo3 gives 1 to 3,
    // upTo5 gives 1 to 5.
    constexpr auto upTo2 = std::views::iota(1, 3), upTo3 = std::views::iota(1, 4), upTo5 = std::views::iota(1, 6);

    palette.Add(New<TileModifier>(true, true), New<TileModifier>(false, true), New<TileModifier>(false, false));
    palette.Add(New<DropDirectionModifier>(Direction::DOWN));
    palette.Blank(3);
    palette.Each<CustomNormalPiece>(allColors);
    palette.Add(New<CustomLinePiece>(HORIZONTAL), New<CustomLinePiece>(VERTICAL), New<CustomFlyAwayPiece>(), New<CustomBombPiece>());
    palette.Add(New<CustomRainbowPiece>(0), New<CustomRainbowPiece>(1), New<ErasePieceModifier>());
    palette.Add(New<CustomTreasurePiece>(Pudding::R1X1), New<CustomTreasurePiece>(Pudding::R2X2));
    palette.Add(New<CustomDestroyWithSpreadTreasurePiece>(5));
    // The creator gets the list that was passed in, not one made here, so what it can make is up
    // to the caller.
    palette.Add(New<CustomRollUp>(Strip::Normal), New<CustomRollUp>(Strip::Regenerate), New<DefaultCreator>(creators));
    palette.Blank();
    palette.Add(New<CustomTreasureGoal>(Direction::DOWN, Goal::Visible), New<CustomTreasureGoal>(Direction::DOWN, Goal::Invisible));
    palette.Blank(2);
    palette.Each<CustomNormalShade>(upTo3, Shade::Normal);
    palette.Each<CustomMovableBlockerPiece>(upTo2, Sweet::Chocolate);
    palette.Each<CustomMovableBlockerPiece>(upTo2, Sweet::Donut);
    palette.Each<CustomMovableBlockerPiece>(upTo3, Sweet::Cookie);
    palette.Each<CustomMovableBlockerPiece>(upTo2, Sweet::Candy);
    palette.Blank();
    palette.Each<CustomFixedSpecialBlockerPiece>(upTo3);
    palette.Blank();
    palette.Each<CustomFixedBlockerPiece>(upTo5);
    palette.Blank();
    palette.Add(New<CustomPermanentBlockerPiece>(Oven::Normal), New<CustomPermanentBlockerPiece>(Oven::Special));
    palette.Each<CustomFixedColorBlockerPiece>(allColors);
    palette.Each<CustomFillColorPiece>(allColors, JamSize::R2X2, JamColor::LeastColor);
    // A loop of its own, because the colour is the second argument and Each() varies only the
    // first. It gives six locks that differ in colour alone, each with 50 as first argument.
    for (const ColorIndex color : colors) palette.Add(New<CustomCollectColorLock>(50, color));
    palette.Add(New<CustomSpinHitPiece>());
    palette.Each<CustomMovableSpecialBlockerPiece>(upTo2);
    palette.Blank();
    palette.Add(New<CustomPermanentNormalPieceSpreader>(), New<CustomSpecialHitAdjacentPieceSpreader>(Purple));
    palette.Blank();
    palette.Add(New<CustomCollectColorPiece>());
    palette.Blank();
    palette.Add(New<CustomDestroyWithMovableBlockerPiece>(4, 2, Spawner::Chocolate));
    palette.Add(New<CustomDestroyWithMovableBlockerPiece>(2, 1, Spawner::Donut));
    palette.Add(New<CustomDestroyWithMovableBlockerPiece>(2, 1, Spawner::SpecialShade));
    palette.Add(New<CustomDestroyWithMovableBlockerPiece>(2, 1, Spawner::NormalShade));
    palette.Add(New<CustomDestroyWithMovableBlockerPiece>(4, 2, Spawner::NormalShadeSpreader));
    palette.Blank(2);
    palette.Each<CustomPassableBlockerLock>(upTo2, IceCream::Normal);
    palette.Each<CustomPassableBlockerLock>(upTo2, IceCream::Special);
    palette.Blank(3);
    palette.Each<CustomCapturePiece>(upTo2);
    palette.Each<CustomCaptureLock>(upTo5, CaptureSize::R1X1);
    palette.Blank(2);
    palette.Each<CustomCaptureLock>(upTo5, CaptureSize::R2X2);
    // Only the first pair is spelled out, since it fixes the element type for the braced ones
    // after it. Width comes first, so {4, 2} is four wide and two high. The seven sizes are added
    // in the order written, not sorted by size.
    for (const auto& [width, height] : {std::pair(1, 2), {2, 1}, {4, 2}, {2, 4}, {1, 1}, {2, 2}, {3, 3}})
        palette.Add(New<CustomPuzzle>(width, height));
    palette.Add(New<CustomPermanentRechargeableBlockerPiece>(5));
    palette.Blank();
    palette.Add(New<CustomFixedSpecialRectBlockerPiece>(5, 5, 2, 2));
    palette.Blank();
    palette.Add(New<CustomTurnOnPiece>(Switch::Normal, 1), New<CustomTurnOnPiece>(Switch::Normal, 0));
    palette.Add(New<CustomSpread>(), New<CustomRegenerateBlockerPiece>(), New<CustomAbsorbPiece>());
    palette.Blank();
    palette.Add(New<CustomMovableTurnInvincibleBlockerPiece>(1, false), New<CustomMovableTurnInvincibleBlockerPiece>(1, true));
    palette.Add(New<CustomSquareExplosionPiece>(Apple::Fixed, 4));
    palette.Blank();
    // Neither of the shared arrays fits: this piece is offered without Purple and Orange, and Blue
    // stands before Yellow. Changing colors or allColors therefore has no effect on these five
    // entries.
    palette.Each<CustomChangeColorBlockerPiece>(std::array{AnyColor, Red, Blue, Yellow, Green});
    palette.Blank();
    palette.Add(New<CustomResistanceBlocker>(2));
    palette.Each<CustomNormalShade>(upTo2, Shade::Special);
    palette.Each<CustomNormalShade>(upTo2, Shade::NormalBlue);
    palette.Add(New<CustomDurableCover>(Cover::Fixed, 1), New<CustomGroupBlockerPiece>(2));
    palette.Blank();
    palette.Add(New<CustomHitAllPiece>(2, 2, Cake::Normal), New<CustomHitAllPiece>(2, 2, Cake::Special));
    palette.Blank();
    palette.Add(New<CustomPermanentPieceSpreader>(Machine::DurableCover));
    palette.Blank();
    palette.Add(New<CustomPermanentPieceSpreader>(Machine::Candy), New<CustomClimbingTreasurePiece>(1, 2));
    // Again a plain loop, as the colour stands between the two other arguments. All six point UP.
    for (const ColorIndex color : colors) palette.Add(New<CustomDirectionClearBlockerPiece>(6, color, Direction::UP));
    palette.Blank();
    // One lock for each of these fourteen entities, each with 20 as first argument. The element
    // type is written out because the entities are of different classes, from which the loop could
    // not work out a common one. The vector is a temporary, but the range-based for keeps it alive
    // until the loop ends. A blocker that locks should be able to collect has to be added here, as
    // its kind is not asked.
    for (const Ref<Entity>& collected : std::vector<Ref<Entity>>{
             New<CustomMovableBlockerPiece>(1, Sweet::Chocolate), New<CustomMovableBlockerPiece>(1, Sweet::Donut),
             New<CustomMovableBlockerPiece>(1, Sweet::Cookie), New<CustomMovableSpecialBlockerPiece>(1),
             New<CustomFixedSpecialBlockerPiece>(1), New<CustomMovableTurnInvincibleBlockerPiece>(1, false), New<CustomAbsorbPiece>(),
             New<CustomResistanceBlocker>(2), New<CustomPermanentBlockerPiece>(Oven::Normal), New<CustomFixedBlockerPiece>(6),
             New<CustomFixedColorBlockerPiece>(AnyColor), New<CustomDurableCover>(Cover::Fixed, 1), New<CustomRollUp>(Strip::Normal),
             New<CustomRegenerateBlockerPiece>()})
        palette.Add(New<CustomCollectEntityLock>(20, collected));
    palette.Add(New<CustomDurableCover>(Cover::Movable, 2), New<CustomDurableCover>(Cover::Movable, 1));
    palette.Blank();
    palette.Add(New<CustomRollUp>(Strip::Churros), New<CustomTurnOnPiece>(Switch::Rocket, 2), New<CustomTurnOnPiece>(Switch::Special, 2));
    palette.Blank();
    // AnyColor is included this time, so there are seven pieces, each with 3 as first argument.
    for (const ColorIndex color : allColors) palette.Add(New<CustomColorBlockerPiece>(3, color));
    palette.Add(New<CustomFixedResistancePiece>(), New<CarouselRectEntity>());
    palette.Blank(5);
    // A kind with an empty palette adds nothing here and shows up in the editor only if it has an
    // entry above. A kind that fills its palette should not be listed above as well, or its pieces
    // would be offered twice. The variants of one kind keep the order in which the kind lists
    // them.
    for (const BlockerKind& kind : BlockerKind::All.Answers())
        for (const Ref<Entity>& variant : kind.palette) palette.Add(variant);
    // The move has to be written out: entries is a member of a local object, and returning a
    // member would copy the whole vector. Nothing uses the palette afterwards.
    return std::move(palette.entries);
}

// ---- missions

std::map<MissionIndex, Ref<Mission>> Catalogue::MissionTemplates()
{
    // These missions are made without an entity, while Missions() gives each of its goals one.
    // Every class that Missions() uses for a real goal has its index here, and a new class added
    // there needs a line here too. MergeSpecialPieceMission has a template but no entry in that
    // list.
    return {{MissionIndex::DESTROY_ENTITY, New<CustomDestroyEntityMission>()},
            {MissionIndex::ELIMINATE_ENTITY, New<EliminateEntityMission>()},
            {MissionIndex::HIT_ENTITY, New<CustomHitEntityMission>()},
            {MissionIndex::FILL_ENTITY, New<FillEntityMission>()},
            {MissionIndex::ELIMINATE_DURABILITY_ENTITY, New<CustomEliminateDurabilityEntityMission>()},
            {MissionIndex::MERGE_SPECIAL_PIECE, New<MergeSpecialPieceMission>()}};
}

Catalogue::Named<Mission> Catalogue::Missions()
{
    Named<Mission> missions;
    // A headline takes up an entry like a goal does, with a DummyMission in place of a real one.
    // Code that walks the list therefore meets missions that are not goals, and must tell them
    // apart by their class and not by a null check.
    const auto headline = [&](const char* name) { missions.emplace_back(name, New<DummyMission>()); };
    // This helper and hit take a string_view because the loop at the end passes them the goal of a
    // blocker kind. The other helpers are only called with literals. All of them append to
    // missions, so the order of the calls is the order of the list.
    const auto destroy = [&](std::string_view name, Ref<Entity> what)
    { missions.emplace_back(name, New<CustomDestroyEntityMission>(what)); };
    const auto hit = [&](std::string_view name, Ref<Entity> what) { missions.emplace_back(name, New<CustomHitEntityMission>(what)); };
    const auto eliminate = [&](const char* name, Ref<Entity> what) { missions.emplace_back(name, New<EliminateEntityMission>(what)); };
    const auto fill = [&](const char* name, Ref<Entity> what) { missions.emplace_back(name, New<FillEntityMission>(what)); };
    const auto wearDown = [&](const char* name, Ref<Entity> what)
    { missions.emplace_back(name, New<CustomEliminateDurabilityEntityMission>(what)); };

    // The one entry whose mission is null. It means that no goal is chosen, so a user of the list
    // has to check before following the pointer.
    missions.emplace_back("미션 없음", nullptr);
    headline("> 노멀 피스 <");
    destroy("Normal Block Collect:RED", New<NormalPiece>(CustomColorIndex::RED));
    destroy("Normal Block Collect:YELLOW", New<NormalPiece>(CustomColorIndex::YELLOW));
    destroy("Normal Block Collect:GREEN", New<NormalPiece>(CustomColorIndex::GREEN));
    destroy("Normal Block Collect:BLUE", New<NormalPiece>(CustomColorIndex::BLUE));
    destroy("Normal Block Collect:PURPLE", New<NormalPiece>(CustomColorIndex::PURPLE));
    destroy("Normal Block Collect:ORANGE", New<NormalPiece>(CustomColorIndex::ORANGE));
    headline("");
    headline("> 고정 피스 <");
    destroy("와플 제거 (FIXED_BLOCKER_PIECE)", New<CustomFixedBlockerPiece>(1));
    // ALL is used here, while the palette offers this blocker in AnyColor and six single colours.
    // One goal entry stands for the blocker, not one for each colour, in contrast to the normal
    // pieces above.
    destroy("컬러 비스킷스 (FIXED_COLOR_BLOCKER_PIECE)", New<CustomFixedColorBlockerPiece>(ColorIndex::ALL));
    hit("진저 브레드 오븐 (PERMANENT_BLOCKER_PIECE)", New<CustomPermanentBlockerPiece>(Oven::Normal));
    hit("스페셜 오븐 (PERMANENT_BLOCKER_PIECE)", New<CustomPermanentBlockerPiece>(Oven::Special));
    destroy("버블검 제거 (FIXED_DURABLE_COVER)", New<CustomDurableCover>(Cover::Fixed, 1));
    destroy("얼음 제거 (FIXED_DURABLE_COVER)", New<CustomDurableCover>(Cover::Movable, 1));
    // The three shades differ only in their type, and each is named with 1 as first argument,
    // although the palette offers them with higher values too. They go through wearDown, so the
    // mission class is the one for durability and not the one for destroyed entities.
    wearDown("설탕 레이어 제거 (NORMAL_SHADE)", New<CustomNormalShade>(1, Shade::Normal));
    wearDown("설탕 레이어 제거(스페셜) (NORMAL_SHADE)", New<CustomNormalShade>(1, Shade::Special));
    wearDown("블루베리 레이어 제거 (NORMAL_SHADE)", New<CustomNormalShade>(1, Shade::NormalBlue));
    destroy("커피잔 제거 (GROUP_BLOCKER_PIECE)", New<CustomGroupBlockerPiece>(2));
    hit("[2x2] 쿠키 케이스 (SPIN_HIT_PIECE)", New<CustomSpinHitPiece>());
    destroy("[2X2] 과자 집 (FIXED_SPECIAL_RECT_BLOCKER_PIECE)", New<CustomFixedSpecialRectBlockerPiece>(5, 5, 2, 2));
    destroy("[2X2] 촛불케이크 제거 (HIT_ALL_PIECE)", New<CustomHitAllPiece>(2, 2, Cake::Normal));
    destroy("[2X2] 촛불케이크 제거(스페셜) (HIT_ALL_PIECE)", New<CustomHitAllPiece>(2, 2, Cake::Special));
    hit("[2x2] 마카롱 박스 (COLLECT_COLOR_PIECE)", New<CustomCollectColorPiece>());
    hit("[2x2] 진저 브레드 오븐 하드장치(빅 오븐) (PERMANENT_RECHARGEABLE_BLOCKER_PIECE)", New<CustomPermanentRechargeableBlockerPiece>(5));
    destroy("[2x2] 화산 케이크(구겔호프) (CUSTOM_FIXED_RESISTANCE_PIECE)", New<CustomFixedResistancePiece>());
    hit("[3x3] 회전목마 (FIXED_RECT_TURN_CHANGE_HIT_TYPE)", New<CarouselRectEntity>());
    headline("");
    headline("> 무버블 피스 <");
    destroy("초콜릿 부수기 (MOVABLE_BLOCKER_PIECE 1)", New<CustomMovableBlockerPiece>(1, Sweet::Chocolate));
    destroy("도넛 부수기 (MOVABLE_BLOCKER_PIECE 2)", New<CustomMovableBlockerPiece>(1, Sweet::Donut));
    destroy("쿠키 부수기 (MOVABLE_BLOCKER_PIECE 3)", New<CustomMovableBlockerPiece>(1, Sweet::Cookie));
    destroy("캔디 부수기 (MOVABLE_BLOCKER_PIECE 4)", New<CustomMovableBlockerPiece>(1, Sweet::Candy));
    destroy("머핀 (MOVABLE_SPECIAL_BLOCKER_PIECE)", New<CustomMovableSpecialBlockerPiece>(1));
    destroy("오리알 초콜렛 (FIXED_SPECIAL_BLOCKER_PIECE)", New<CustomFixedSpecialBlockerPiece>(1));
    destroy("토스터기 제거하기 (REGENERATE_PIECE)", New<RegenerateBlockerPiece>(RegenerateType::RegenerateByOne, 2));
    destroy("슬러시 제거 (ABSORB_PIECE)", New<CustomAbsorbPiece>());
    destroy("프레첼 제거 (LINE_RESISTANCE_PIECE)", New<CustomResistanceBlocker>(2));
    destroy("아이스팝 제거 (COLOR_BLOCKER_PIECE)", New<CustomColorBlockerPiece>(3, ColorIndex::ALL));
    headline("");
    headline("> 싱커 미션 <");
    destroy("푸딩(싱커) (TREASURE_PIECE)", New<CustomTreasurePiece>(Pudding::R1X1));
    destroy("클라이밍 싱커 (CLIMBING_TREASURE_PIECE)", New<CustomClimbingTreasurePiece>(1, 2));
    destroy("[2x2] 푸딩(싱커) 2X2 (TREASURE_PIECE)", New<CustomTreasurePiece>(Pudding::R2X2));
    destroy("[2x2] 냉장고(싱커 하드) (DESTROY_WITH_SPREAD_TREASURE_PIECE)", New<CustomDestroyWithSpreadTreasurePiece>(5));
    headline("");
    headline("> LAYER가 다른 피스들 <");
    destroy("레인보우 젤리(롤업) (ROLL_UP)", New<CustomRollUp>(Strip::Normal));
    destroy("레인보우 젤리 하드(롤업) (ROLL_UP)", New<CustomRollUp>(Strip::Regenerate));
    destroy("츄러스 (ROLL_UP)", New<CustomRollUp>(Strip::Churros));
    destroy("케이크-스탠드(on-off) (MOVABLE_TURN_INVINCIBLE_BLOCK_PIECE)", New<CustomMovableTurnInvincibleBlockerPiece>(1, false));
    destroy("캔디드 애플 (SQUARE_EXPLOSION_PIECE)", New<CustomSquareExplosionPiece>(Apple::Fixed, 4));
    destroy("[2x2] 캔디 스틱(컬러 체인저) (CHANGE_COLOR_BLOCKER_PIECE)", New<CustomChangeColorBlockerPiece>(ColorIndex::RANDOM));
    destroy("[2x2] 잼 통 (FILL_COLOR_PIECE)", New<CustomFillColorPiece>(ColorIndex::RANDOM, JamSize::R2X2, JamColor::LeastColor));
    headline("");
    headline("> 스프레더 <");
    destroy("도넛 뱉는 장치 부수기", New<CustomDestroyWithMovableBlockerPiece>(2, 1, Spawner::Donut));
    destroy("초콜릿 분수 부수기", New<CustomDestroyWithMovableBlockerPiece>(2, 1, Spawner::SpecialShade));
    destroy("캔디머신 (PERMANENT_NORMAL_PIECE_SPREADER)", New<CustomPermanentNormalPieceSpreader>());
    destroy("블루베리 파이 조각 부수기", New<CustomDestroyWithMovableBlockerPiece>(2, 1, Spawner::NormalShade));
    destroy("[2x2] 블루베리 파이 부수기", New<CustomDestroyWithMovableBlockerPiece>(4, 2, Spawner::NormalShadeSpreader));
    destroy("[2x2] 초콜렛 꾸러미", New<CustomDestroyWithMovableBlockerPiece>(4, 2, Spawner::Chocolate));
    headline("");
    headline("> 영역 지정 엔티티들 <");
    eliminate("베이비 마쉬멜로(솜사탕) (CAPTURE_PIECE)", New<CustomCapturePiece>(1));
    // The palette has seven puzzle sizes, but the goal names just the 1 by 1 piece as its target.
    eliminate("레인보우 마쉬멜로(레이어 퍼즐) (PUZZLE)", New<CustomPuzzle>(1, 1));
    destroy("아이스크림 (PASSABLE_BLOCKER_LOCK)", New<CustomPassableBlockerLock>(1, IceCream::Normal));
    destroy("스페셜 아이스크림 (PASSABLE_BLOCKER_LOCK)", New<CustomPassableBlockerLock>(1, IceCream::Special));
    fill("꿀 바르기 (SPREAD)", New<CustomSpread>());
    hit("화이트 초콜릿 바 (TURN_ON_PIECE)", New<CustomTurnOnPiece>(Switch::Normal, 1));
    destroy("턴온피스 로켓 (TURN_ON_PIECE)", New<CustomTurnOnPiece>(Switch::Rocket, 2));
    hit("러버덕 (TURN_ON_PIECE)", New<CustomTurnOnPiece>(Switch::Special, 1));
    // A single entry with ALL, where the palette has a separate lock for each of six colours. The
    // 1 is likewise not the 50 that the palette's locks have.
    wearDown("캔디 콜렉터(캔디포장지) (COLLECT_COLOR_LOCK)", New<CustomCollectColorLock>(1, ColorIndex::ALL));
    headline("");
    headline("> 기타 미션 <");
    // Kinds without a goal name are passed over. countsHits picks the helper: a kind that sets it
    // gets a CustomHitEntityMission, any other a CustomDestroyEntityMission. The remaining mission
    // classes cannot be reached from a BlockerKind, so a kind that needs one, such as
    // FillEntityMission, must be listed above by hand with its goal left unset, or it would appear
    // twice. The target is the prototype, which is the first palette piece if the kind names none.
    for (const BlockerKind& kind : BlockerKind::All.Answers())
        if (!kind.goal.empty()) (kind.countsHits ? hit(kind.goal, kind.Prototype()) : destroy(kind.goal, kind.Prototype()));
    return missions;
}

}
