/*
 * Routes many kinds of entity through one base, each as a thin class of its own. A constructor
 * passes index, durability, variant and layer down to KindToCome, which answers the common
 * questions about strength, moving and placing from them. Variants travel as the display type and
 * are cast back by the accessors, so the order of an enum is part of the data. Queries about a
 * kind's own behaviour return constants such as 0, false or null, which send callers down their
 * empty path. Arguments without a name, or with the name commented out, are accepted and dropped.
 */
#pragma once

#include "game/rules/Common.h"
#include "game/rules/board/ResistanceUtility.h"
#include "match3/model/EntityWithParameter.h"

namespace Custom
{

/// Holds the place of a kind whose class is still to be written, so that the catalogue, the missions and the rules can speak of it already.
/// A level that has one says so when it is loaded. When the class is there, its include takes the place of its lines below.
class KindToCome : public EntityWithParameter<ZeroParameter>, public IDurability, public IGroup
{
public:
    int Durability() const override { return durability; }
    // No class below overrides this, so all of them are in group 0, CustomGroupBlockerPiece
    // included.
    int Group() const override { return 0; }
    bool CanMove() const override { return false; }
    bool PreventSwap() const override { return true; }
    // Only a kind on the piece layer fills its tile. Locks, covers, shades and the like are on
    // other layers and leave room for a piece.
    bool CanPlacePiece() const override { return GetLayer() != Layer::PIECE; }
    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override;

protected:
    // Protected, so only derived kinds can be built. Leaving out the layer means Layer::PIECE, and
    // then CanPlacePiece() is false. A kind for another layer has to spell out durability and
    // display type first, even when both are 0.
    explicit KindToCome(EntityIndex index, int durability = 0, int displayType = 0, Layer layer = Layer::PIECE)
        : EntityWithParameter(index, layer), durability(durability)
    {
        // The variant has no field of its own: the accessors below read it back from
        // DisplayType(), so a later SetDisplayType changes what they answer.
        SetDisplayType(displayType);
    }

private:
    int durability;
};

// ---- blockers

class CustomPermanentBlockerPiece : public KindToCome
{
    ENTITY(CustomPermanentBlockerPiece)

public:
    enum class TYPE { Normal, Special };
    explicit CustomPermanentBlockerPiece(TYPE type) : KindToCome(EntityIndex::PERMANENT_BLOCKER_PIECE, 0, int(type)) {}
    // Undoes the constructor's int(type): Special goes in as 1 and comes back from 1. A display
    // type other than 0 or 1 would give a value without a name.
    TYPE Type() const { return TYPE(DisplayType()); }
};

class CustomMovableBlockerPiece : public KindToCome
{
    ENTITY(CustomMovableBlockerPiece)

public:
    // None at -1 makes the sweets start at 0, so Candy is 3. These numbers become display types,
    // so a new sweet belongs at the end.
    enum class TYPE { None = -1, Chocolate, Donut, Cookie, Candy };
    CustomMovableBlockerPiece(int durability, TYPE displayType)
        : KindToCome(EntityIndex::MOVABLE_BLOCKER_PIECE, durability, int(displayType)) {}
};

class CustomMovableSpecialBlockerPiece : public KindToCome
{
    ENTITY(CustomMovableSpecialBlockerPiece)

public:
    explicit CustomMovableSpecialBlockerPiece(int durability) : KindToCome(EntityIndex::MOVABLE_SPECIAL_BLOCKER_PIECE, durability) {}
};

class CustomFixedBlockerPiece : public KindToCome
{
    ENTITY(CustomFixedBlockerPiece)

public:
    explicit CustomFixedBlockerPiece(int durability) : KindToCome(EntityIndex::FIXED_BLOCKER_PIECE, durability) {}
};

class CustomFixedColorBlockerPiece : public KindToCome
{
    ENTITY(CustomFixedColorBlockerPiece)

public:
    // The colour is accepted to fit the call but not kept, so two of different colours are alike.
    explicit CustomFixedColorBlockerPiece(ColorIndex) : KindToCome(EntityIndex::FIXED_COLOR_BLOCKER_PIECE) {}
};

class CustomFixedSpecialBlockerPiece : public KindToCome
{
    ENTITY(CustomFixedSpecialBlockerPiece)

public:
    explicit CustomFixedSpecialBlockerPiece(int durability) : KindToCome(EntityIndex::FIXED_SPECIAL_BLOCKER_PIECE, durability) {}
};

class CustomFixedSpecialRectBlockerPiece : public KindToCome
{
    ENTITY(CustomFixedSpecialRectBlockerPiece)

public:
    // Keeps only the current durability; the maximum and the size of the rectangle are dropped,
    // and nothing here can give them back.
    CustomFixedSpecialRectBlockerPiece(int durability, int /*durabilityMax*/, int /*width*/, int /*height*/)
        : KindToCome(EntityIndex::FIXED_SPECIAL_RECT_BLOCKER_PIECE, durability) {}
};

class CustomPermanentRechargeableBlockerPiece : public KindToCome
{
    ENTITY(CustomPermanentRechargeableBlockerPiece)

public:
    explicit CustomPermanentRechargeableBlockerPiece(int durability)
        : KindToCome(EntityIndex::PERMANENT_RECHARGEABLE_BLOCKER_PIECE, durability) {}
    bool IsExpired() const { return false; }
    // Zero means no surplus charge: a mission that asks for at least 1 gets nothing from this
    // piece, and the reset has nothing to clear.
    int DurabilityOverCount() const { return 0; }
    void ResetDurabilityOverCount() {}
};

class CustomRegenerateBlockerPiece : public KindToCome
{
    ENTITY(CustomRegenerateBlockerPiece)

public:
    CustomRegenerateBlockerPiece() : KindToCome(EntityIndex::REGENERATE_BLOCKER_PIECE) {}
    // Equals Durability(), so the piece never appears damaged and ResetDamaged() has nothing to
    // restore.
    int MaxDurability() const { return Durability(); }
    void ResetDamaged() {}
};

class CustomMovableTurnInvincibleBlockerPiece : public KindToCome
{
    ENTITY(CustomMovableTurnInvincibleBlockerPiece)

public:
    CustomMovableTurnInvincibleBlockerPiece(int durability, bool isInvincibleOnSpawn)
        : KindToCome(EntityIndex::MOVABLE_TURN_INVINCIBLE_BLOCK_PIECE, durability), isInvincible(isInvincibleOnSpawn) {}
    bool IsInvincible() const { return isInvincible; }

private:
    bool isInvincible;
};

class CustomChangeColorBlockerPiece : public KindToCome
{
    ENTITY(CustomChangeColorBlockerPiece)

public:
    explicit CustomChangeColorBlockerPiece(ColorIndex) : KindToCome(EntityIndex::CHANGE_COLOR_BLOCKER_PIECE) {}
};

class CustomColorBlockerPiece : public KindToCome
{
    ENTITY(CustomColorBlockerPiece)

public:
    CustomColorBlockerPiece(int durability, ColorIndex) : KindToCome(EntityIndex::COLOR_BLOCKER_PIECE, durability) {}
};

class CustomGroupBlockerPiece : public KindToCome
{
    ENTITY(CustomGroupBlockerPiece)

public:
    explicit CustomGroupBlockerPiece(int durability) : KindToCome(EntityIndex::GROUP_BLOCKER_PIECE, durability) {}
};

class CustomDirectionClearBlockerPiece : public KindToCome
{
    ENTITY(CustomDirectionClearBlockerPiece)

public:
    CustomDirectionClearBlockerPiece(int durability, ColorIndex, Direction)
        : KindToCome(EntityIndex::DIRECTION_CLEAR_BLOCKER_PIECE, durability) {}
};

// Carries IResistancePiece as well, which among the kinds here only CustomFixedResistancePiece
// shares; a cast to that interface finds these two.
class CustomResistanceBlocker : public KindToCome, public IResistancePiece
{
    ENTITY(CustomResistanceBlocker)

public:
    // Its index is LINE_RESISTANCE_PIECE, so a search by index has to use that and not the class
    // name.
    explicit CustomResistanceBlocker(int durability) : KindToCome(EntityIndex::LINE_RESISTANCE_PIECE, durability) {}
};

class CustomFixedResistancePiece : public KindToCome, public IResistancePiece
{
    ENTITY(CustomFixedResistancePiece)

public:
    CustomFixedResistancePiece() : KindToCome(EntityIndex::FIXED_RESISTANCE_PIECE) {}
};

/// Breaks into other pieces.
class CustomDestroyWithMovableBlockerPiece : public KindToCome
{
    ENTITY(CustomDestroyWithMovableBlockerPiece)

public:
    // Not the numbering of CustomMovableBlockerPiece::TYPE: Chocolate is 3 here and 0 there, so a
    // value of one must not be cast to the other.
    enum class SpreadType { None, Donut, SpecialShade, Chocolate, NormalShade, NormalShadeSpreader };
    CustomDestroyWithMovableBlockerPiece(int durability, int /*size*/, SpreadType type)
        : KindToCome(EntityIndex::DESTROY_WITH_SHADE_BLOCKER_PIECE, durability, int(type)) {}
    int DurabilityMax() const { return Durability(); }
    // Null means that nothing will come out, so a caller has to check before comparing;
    // GetSpreadCount() agrees with its 0.
    const Entity* WillCreateEntity() const { return nullptr; }
    int GetSpreadCount() const { return 0; }
};

// ---- pieces that do something when they are hit

class CustomTurnOnPiece : public KindToCome
{
    ENTITY(CustomTurnOnPiece)

public:
    enum class Type { Normal, Rocket, Special };
    CustomTurnOnPiece(Type type, int durability) : KindToCome(EntityIndex::TURN_ON_PIECE, durability, int(type)) {}
    // The enum is Type here and the accessor EntityType(); in CustomPermanentBlockerPiece and
    // CustomTreasurePiece the enum is TYPE and the accessor Type().
    Type EntityType() const { return Type(DisplayType()); }
};

class CustomAbsorbPiece : public KindToCome
{
    ENTITY(CustomAbsorbPiece)

public:
    CustomAbsorbPiece() : KindToCome(EntityIndex::ABSORB_PIECE) {}
};

class CustomCapturePiece : public KindToCome
{
    ENTITY(CustomCapturePiece)

public:
    explicit CustomCapturePiece(int displayType) : KindToCome(EntityIndex::CAPTURE_PIECE, 0, displayType) {}
};

class CustomCollectColorPiece : public KindToCome
{
    ENTITY(CustomCollectColorPiece)

public:
    CustomCollectColorPiece() : KindToCome(EntityIndex::COLLECT_COLOR_PIECE) {}
};

class CustomFillColorPiece : public KindToCome
{
    ENTITY(CustomFillColorPiece)

public:
    enum class RectType { R3X3, R2X2 };
    enum class ColorFindType { MostColor, LeastColor };
    CustomFillColorPiece(ColorIndex, RectType, ColorFindType) : KindToCome(EntityIndex::FILL_COLOR_PIECE) {}
};

class CarouselRectEntity : public KindToCome
{
    ENTITY(CarouselRectEntity)

public:
    CarouselRectEntity() : KindToCome(EntityIndex::FIXED_RECT_TURN_CHANGE_HIT_TYPE) {}
    // Public and separate from the ZeroParameter of the base, so whoever makes the piece can fill
    // it in directly.
    TurnChangeHitAvailableTypeRectParameter parameter;
};

// ---- treasures

class CustomTreasurePiece : public KindToCome
{
    ENTITY(CustomTreasurePiece)

public:
    enum class TYPE { R1X1, R2X2 };
    explicit CustomTreasurePiece(TYPE type) : KindToCome(EntityIndex::TREASURE_PIECE, 0, int(type)) {}
    // The only override of CanMove() in this header. PreventSwap() still answers true, so a
    // treasure may move but not be swapped.
    bool CanMove() const override { return true; }
    TYPE Type() const { return TYPE(DisplayType()); }
};

class CustomClimbingTreasurePiece : public KindToCome
{
    ENTITY(CustomClimbingTreasurePiece)

public:
    CustomClimbingTreasurePiece(int /*width*/, int /*height*/) : KindToCome(EntityIndex::CLIMBING_TREASURE_PIECE) {}
};

/// Holds treasures, and lets one out with every hit.
class CustomDestroyWithSpreadTreasurePiece : public KindToCome
{
    ENTITY(CustomDestroyWithSpreadTreasurePiece)

public:
    explicit CustomDestroyWithSpreadTreasurePiece(int durability)
        : KindToCome(EntityIndex::DESTROY_WITH_SPREAD_TREASURE_PIECE, durability) {}
    // With 0 inside, a fridge of durability 4 adds min(4, 0) = 0 to a count of treasures still to
    // come.
    int SpreadCount() const { return 0; }
};

class CustomTreasureGoal : public KindToCome
{
    ENTITY(CustomTreasureGoal)

public:
    enum class TYPE { Visible, Invisible };
    CustomTreasureGoal(Direction, TYPE type) : KindToCome(EntityIndex::TREASURE_GOAL, 0, int(type), Layer::TREASURE_GOAL) {}
};

// ---- spreaders

class CustomPermanentNormalPieceSpreader : public KindToCome
{
    ENTITY(CustomPermanentNormalPieceSpreader)

public:
    CustomPermanentNormalPieceSpreader() : KindToCome(EntityIndex::PERMANENT_NORMAL_PIECE_SPREADER) {}
    // One flag for all instances and for every source file that includes this, not one per piece.
    // It keeps its value until someone writes it again, even when the pieces are gone.
    static inline bool IsActiveSpreader = false;
};

class CustomPermanentPieceSpreader : public KindToCome
{
    ENTITY(CustomPermanentPieceSpreader)

public:
    enum class TYPE { DurableCover, Candy };
    explicit CustomPermanentPieceSpreader(TYPE type) : KindToCome(EntityIndex::PERMANENT_PIECE_SPREADER, 0, int(type)) {}
    bool IsActive() const { return false; }
};

class CustomSpecialHitAdjacentPieceSpreader : public KindToCome
{
    ENTITY(CustomSpecialHitAdjacentPieceSpreader)

public:
    explicit CustomSpecialHitAdjacentPieceSpreader(ColorIndex) : KindToCome(EntityIndex::SPECIAL_HIT_ADJACENT_PIECE_SPREADER) {}
    bool IsActive(const IPlayGameController&) const { return false; }
};

// ---- what lies over and under the pieces

class CustomRollUp : public KindToCome
{
    ENTITY(CustomRollUp)

public:
    enum class EntityType { Normal, Churros, Regenerate };
    explicit CustomRollUp(EntityType type) : KindToCome(EntityIndex::ROLL_UP, 0, int(type), Layer::PASS_THROUGH) {}
    // Tells the place in the strip, not the variant, which is in DisplayType(). NONE is neither
    // SINGLE nor BEGIN, so code that counts strips by those two adds nothing.
    PathType Type() const { return PathType::NONE; }
};

class CustomPassableBlockerLock : public KindToCome
{
    ENTITY(CustomPassableBlockerLock)

public:
    enum class TYPE { Normal, Special };
    CustomPassableBlockerLock(int durability, TYPE type)
        : KindToCome(EntityIndex::PASSABLE_BLOCKER_LOCK, durability, int(type), Layer::LOCK) {}
};

class CustomCaptureLock : public KindToCome
{
    ENTITY(CustomCaptureLock)

public:
    enum class TYPE { R1X1, R2X2 };
    // The size is known only by the variant: display type 0 for one tile, 1 for four.
    CustomCaptureLock(int durability, TYPE type) : KindToCome(EntityIndex::CAPTURE_LOCK, durability, int(type), Layer::LOCK) {}
};

class CustomCollectColorLock : public KindToCome
{
    ENTITY(CustomCollectColorLock)

public:
    CustomCollectColorLock(int durability, ColorIndex) : KindToCome(EntityIndex::COLLECT_COLOR_LOCK, durability, 0, Layer::LOCK) {}
};

class CustomCollectEntityLock : public KindToCome
{
    ENTITY(CustomCollectEntityLock)

public:
    // Inside the initializer the name means the argument, not the field, so the caller's reference
    // is moved into the lock.
    CustomCollectEntityLock(int durability, Ref<Entity> targetEntity)
        : KindToCome(EntityIndex::COLLECT_ENTITY_LOCK, durability, 0, Layer::LOCK), targetEntity(std::move(targetEntity)) {}
    // The lock must have been built with a target: this dereferences it and has no answer for
    // null.
    const Entity& TargetEntity() const { return *targetEntity; }
    int GetInsideEntityCount(const IPlayGameController&, const Entity&) const { return 0; }

private:
    Ref<Entity> targetEntity;
};

class CustomDurableCover : public KindToCome
{
    ENTITY(CustomDurableCover)

public:
    enum class Type { Fixed, Movable };
    CustomDurableCover(Type type, int durability) : KindToCome(EntityIndex::DURABLE_COVER, durability, int(type), Layer::COVER) {}
    Type EntityType() const { return Type(DisplayType()); }
};

class CustomNormalShade : public KindToCome
{
    ENTITY(CustomNormalShade)

public:
    enum class Type { Normal, Special, NormalBlue };
    CustomNormalShade(int durability, Type type) : KindToCome(EntityIndex::NORMAL_SHADE, durability, int(type), Layer::SHADE) {}
};

class CustomPuzzle : public KindToCome
{
    ENTITY(CustomPuzzle)

public:
    CustomPuzzle(int /*width*/, int /*height*/) : KindToCome(EntityIndex::PUZZLE, 0, 0, Layer::PUZZLE) {}
};

class CustomSpread : public KindToCome
{
    ENTITY(CustomSpread)

public:
    CustomSpread() : KindToCome(EntityIndex::SPREAD, 0, 0, Layer::SPREAD) {}
};

class CustomEventBadge : public KindToCome
{
    ENTITY(CustomEventBadge)

public:
    // Goes by ATTACHMENT, both as index and as layer, although the class is called a badge.
    CustomEventBadge() : KindToCome(EntityIndex::ATTACHMENT, 0, 0, Layer::ATTACHMENT) {}
};

}
