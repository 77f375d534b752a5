#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

class IAbilityView;
class MergeCondition;

/// An effect on some tiles: of a special piece that goes off, of a booster, of a merge. It is made for one use, asked whether it
/// can fire, and run once.
///
/// A new kind names itself with ABILITY, works out its tiles in Run, and hands them to AffectTiles, which has the view show it
/// and does the work on each tile when the effect gets there. Run may end before that; the tiles are held meanwhile.
/// Everything that it knows of the board it watches or is told: an ability is copied with its piece, and a copy must never touch
/// the level on the screen.
class Ability : public Object
{
public:
    /// The targets are those that were chosen: the tile of the piece that goes off, those that the player picked for a booster,
    /// or for a merge its goal and the tiles of the two pieces.
    virtual Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) = 0;

    /// Whether it can fire there now: by default on a first target in the camera's window. It may draw random numbers.
    virtual bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets);

    /// The effect takes spread along; once it does, it always will.
    virtual void MergeSpread(bool value) { hasSpread |= value; }

    /// Two special pieces were merged, and this copy is about to be their effect.
    virtual void OnMerge(IPlayGameController& controller, MergeCondition& mergeCondition) {}

    /// A copy of the same class. It shares the view.
    virtual Ref<Ability> Clone() const = 0;
    virtual const char* ClassName() const = 0;
    virtual std::string ToString() const; // "[Ability: RemoveCrossAbility, 94032]"

    /// Where it fired; null before, and once that board is gone.
    Tile* TileOnActivated() const { return tileOnActivated.IfAlive(); }
    bool HasSpread() const { return hasSpread; }

    /// What shows this ability in particular, or null.
    IAbilityView* View() const { return view.Get(); }
    void SetView(Ref<IAbilityView> value);

    Ability();
    Ability(const Ability& other);
    ~Ability() override;

protected:
    void SetTileOnActivated(Tile* tile);

    /// For an ability that is used again and again: it begins anew.
    void SetHasSpread(bool value) { hasSpread = value; }

    /// Most abilities begin so: they fire on the first target, and take spread along when that tile has it. Throws without a target.
    Tile& FireOnFirst(const std::vector<Tile*>& targets);

private:
    Weak<Tile> tileOnActivated;
    Ref<IAbilityView> view;
    bool hasSpread = false;
};

/// Names a kind of ability, in its class. A kind that derives from another kind names itself too.
#define ABILITY(Kind) \
public: \
    Ref<Ability> Clone() const override \
    { \
        if (typeid(*this) != typeid(Kind)) throw std::logic_error(std::string(typeid(*this).name()) + " lacks its ABILITY"); \
        return New<Kind>(*this); \
    } \
    const char* ClassName() const override { return #Kind; } \
\
private:

/// Shows one ability in its own way. The affected tiles are those that it changes, in its order.
class IAbilityView : public Object
{
public:
    /// Before the board changes. Reports each affected tile when the effect reaches it.
    virtual Task<> OnPrepareAbility(IPlayGameView& boardView, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected,
                                    std::function<void(Tile&)> onTileComplete) = 0;
    virtual Task<> OnRun(IPlayGameView& boardView, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected) = 0;
    virtual Task<> OnAfterRun(IPlayGameView& boardView, Ability& ability, std::vector<Tile*> targets, std::vector<Tile*> affected) = 0;
};

/// An ability that tells beforehand, without changing anything, which tiles it would hit from a tile.
class ICalculableRangeAbility
{
public:
    virtual std::vector<Tile*> CalculateAffectedTiles(IPlayGameController& controller, Tile& startTile) = 0;

protected:
    ~ICalculableRangeAbility() = default;
};

}
