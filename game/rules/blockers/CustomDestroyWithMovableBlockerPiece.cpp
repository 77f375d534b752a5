/*
 * Wears down with hits and leaves something behind that its display type decides. CheckHit notes
 * the ability behind a hit that changed the piece, and CreateAbility builds the effect: some types
 * throw pieces over the board, the two shade types work on the tiles around the rectangle.
 * WillCreateEntity describes the outcome as a shared prototype, which the mission checks use to
 * see whether a goal can still be met.
 */
#include "game/rules/blockers/CustomDestroyWithMovableBlockerPiece.h"

#include "game/levels/InterruptedLevel.h"
#include "game/rules/abilities/CustomSpreadSpecialShadeAbility.h"
#include "game/rules/abilities/SpreadAbilities.h"
#include "game/rules/board/BoardViewRoles.h"
#include "game/rules/definition/BlockerKind.h"
#include "game/rules/overlays/CustomNormalShade.h"
#include "match3/abilities/AddEntityAbility.h"
#include "match3/model/TileSearchUtility.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

static constexpr int LeftBehindDurability = 2;

CustomDestroyWithMovableBlockerPiece::CustomDestroyWithMovableBlockerPiece(int durability, int size, SpreadType type)
    : WithRecovery(durability, durability, size, size)
{
    SetDisplayType(int(type));
}

// ---- what it leaves

std::string CustomDestroyWithMovableBlockerPiece::TypeName() const
{
    // The names follow the order of SpreadType. The cast to size_t turns a negative display type
    // into a huge number, so one comparison covers both ends, and a type outside the list is
    // written as its number.
    static constexpr std::array names{"None", "Donut", "SpecialShade", "Chocolate", "NormalShade", "NormalShadeSpreader"};
    return size_t(DisplayType()) < names.size() ? names[size_t(DisplayType())] : std::to_string(DisplayType());
}

const Entity* CustomDestroyWithMovableBlockerPiece::WillCreateEntity() const
{
    // Built once and shared by all callers, so an entry must be cloned before it goes on a board,
    // as CreateAbility does. The slots follow SpreadType: display type 5 gives a one-cell piece of
    // type NormalShade with durability 2, while None and numbers outside the array give null.
    [[clang::no_destroy]] static const std::array<Ref<Entity>, 6> byType{
        nullptr,
        New<CustomMovableBlockerPiece>(LeftBehindDurability, CustomMovableBlockerPiece::TYPE::Donut),
        New<CustomNormalShade>(LeftBehindDurability, CustomNormalShade::Type::Special),
        New<CustomMovableBlockerPiece>(LeftBehindDurability, CustomMovableBlockerPiece::TYPE::Chocolate),
        New<CustomNormalShade>(LeftBehindDurability, CustomNormalShade::Type::NormalBlue),
        New<CustomDestroyWithMovableBlockerPiece>(LeftBehindDurability, 1, SpreadType::NormalShade)};
    return size_t(DisplayType()) < byType.size() ? byType[size_t(DisplayType())].Get() : nullptr;
}

int CustomDestroyWithMovableBlockerPiece::GetSpreadCount() const
{
    // The shade types throw nothing, so 0 is their proper answer. A type without a case gives 0 as
    // well, but leaves an error in the log.
    switch (Type())
    {
    case SpreadType::Donut: return SpreadCountDonut;
    case SpreadType::Chocolate: return SpreadCountChoco;
    case SpreadType::NormalShadeSpreader: return SpreadCountNormalShadeSpreader;
    case SpreadType::SpecialShade:
    case SpreadType::NormalShade: return 0;
    default: Q7NLogger::LogError("(CustomDestroyWithMovableBlockerPiece.GetBlockerCount) Cannot find spread count of {0}!!", TypeName());
    }
    return 0;
}

// The two enums number the sweets differently: Chocolate is 3 in SpreadType but 0 in the other, so
// a plain cast would pick the wrong one.
CustomMovableBlockerPiece::TYPE CustomDestroyWithMovableBlockerPiece::GetBlockerType() const
{
    using Sweet = CustomMovableBlockerPiece::TYPE;
    return Type() == SpreadType::Donut ? Sweet::Donut : Type() == SpreadType::Chocolate ? Sweet::Chocolate : Sweet::None;
}

// ---- missions

bool CustomDestroyWithMovableBlockerPiece::IsValidMission(const Tile* tile, const Entity& missionEntity) const
{
    // Size is part of the goal: a piece two tiles wide does not count for a goal of width 1, and a
    // goal without a rectangle is refused.
    const IRect* wanted = missionEntity.As<IRect>();
    return Entity::IsValidMission(tile, missionEntity) && wanted && wanted->Width() == Width();
}

bool CustomDestroyWithMovableBlockerPiece::IsAchievableMission(const Tile* tile, const Entity& missionEntity) const
{
    if (DestroyWithShadeBlockerPiece::IsAchievableMission(tile, missionEntity)) return true;
    // What the piece leaves may meet the goal even if the piece itself does not. A piece of size 2
    // covers four tiles, and answering for the contents at the root tile alone keeps them from
    // being counted four times.
    const Entity* left = tile && IsRootTile(*tile) ? WillCreateEntity() : nullptr;
    return left && left->IsValidMission(tile, missionEntity);
}

// ---- its life

void CustomDestroyWithMovableBlockerPiece::OnCreateAfterLoad(IGameController& controller, Tile& tile)
{
    DestroyWithShadeBlockerPiece::OnCreateAfterLoad(controller, tile);
    // Normally the loaded durability becomes the maximum. While an interrupted level waits, the
    // maximum is left alone here, because OnRecoverPlay sets it from the saved value.
    if (!GameSave::InterruptedLevel::IsWaiting()) SetDurabilityMax(Durability());
}

HitResult CustomDestroyWithMovableBlockerPiece::CheckHit(const IncomingHit& hit)
{
    // WearDown has to come first, since its result tells whether the hit changed anything and its
    // ability should be noted.
    const HitResult result = WearDown();
    if (result.Changed) CheckMultiHitByAbility(hit.controller, hit.ability);
    return result;
}

Ref<Ability> CustomDestroyWithMovableBlockerPiece::CreateAbility(IPlayGameController& controller)
{
    if (Type() == SpreadType::NormalShade) return CreateAddShadeAbility(controller);
    if (Type() == SpreadType::SpecialShade)
    {
        std::vector<Tile*> tiles;
        TileSearchUtility::FindSquareTiles(controller, tiles, 1, X(), Y(), Width(), Height(), TileSearchUtility::None);
        return New<CustomSpreadSpecialShadeAbility>(std::move(tiles));
    }

    constexpr float timeOut = 30;
    Ref<Entity> thrown;
    // A spreader throws one-cell pieces of its own class, cloned because the prototype is shared.
    // The sweets are made anew with durability 2.
    if (Type() == SpreadType::NormalShadeSpreader) thrown = WillCreateEntity()->Clone();
    else thrown = New<CustomMovableBlockerPiece>(LeftBehindDurability, GetBlockerType());
    thrown->OnCreateInGame(controller);
    return New<CustomSpreadPieceAnywayAbility>(GetSpreadCount(), std::move(thrown), std::vector<Tile*>(), timeOut);
}

Ref<Ability> CustomDestroyWithMovableBlockerPiece::CreateAddShadeAbility(IPlayGameController& controller) const
{
    // The piece's own tile is put in by hand, since the search below leaves out the centre.
    std::vector<Tile*> tiles{controller.GetTile(X(), Y())};
    TileSearchUtility::FindSquareTiles(controller, tiles, 1, X(), Y(), Width(), Height(), TileSearchUtility::ExcludeCenter);
    // Shade already at durability 2 has nothing to gain, so its tile is dropped. A tile with shade
    // at 1, or with none, stays.
    std::erase_if(tiles, [](const Tile* tile)
    {
        const auto* shade = tile->GetEntity<CustomNormalShade>();
        return shade && shade->Durability() >= LeftBehindDurability;
    });
    const auto ability = New<AddShadeAbility>(LeftBehindDurability, LeftBehindDurability, int(CustomNormalShade::Type::NormalBlue), tiles);
    if (const auto show = controller.View().As<IPieceShow>()) ability->SetView(show->JamThatFlows(tiles));
    return ability;
}

// The number beside each word is a SpreadType value, so the two must change together: "pie" is 5,
// the spreader, and "pie-slice" is 4, the piece it throws.
static const ListEntry boxes(BlockerKind::All, EntityIndex::DESTROY_WITH_SHADE_BLOCKER_PIECE, []
{
    return BlockerKind{.words = {{"donut-box", 1}, {"fountain", 2}, {"chocolate-box", 3}, {"pie-slice", 4}, {"pie", 5}},
                       .prototype =
                           New<CustomDestroyWithMovableBlockerPiece>(4, 2, CustomDestroyWithMovableBlockerPiece::SpreadType::Chocolate),
                       .worthToRockets = FlyawayPriorityGroup::MovableBlocker};
});

}
