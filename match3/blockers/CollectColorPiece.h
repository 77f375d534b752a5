/*
 * Blockers whose durability is a list of colours still wanted. A splash removes the colour of the
 * entity that was hit, a direct hit on the multicoloured kind removes a drawn one, and both go
 * through RemoveColor, which reports destruction when the list runs empty. The other kind sets an
 * ability that hits everything as it goes.
 */
#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/RectParameters.h"

namespace Gildrake
{

/// Wants one neighbouring match of each of its colours, and breaks with the last.
class BaseCollectColorPiece : public EntityWithRect<ColorListAndRectParameter>, public IDurability
{
public:
    const std::vector<std::string>& ColorNames() const { return colorNames; }

    // Follows from the list, so there is no separate count to keep in step. A record without a
    // list counts as zero.
    int Durability() const override { return parameter.colorIndices ? int(parameter.colorIndices->size()) : 0; }
    bool PreventMove() const override { return true; }
    bool CanPlacePiece() const override { return false; }
    bool PreventSpread() const override { return true; }
    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }

    HitResult SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                        Ability* hitAbility) override
    {
        // What was hit may be gone or have no colour. Either way the splash has no effect.
        const IColor* hit = hitEntity ? hitEntity->As<IColor>() : nullptr;
        if (!CanSplashHitByHitType(hitType) || !hit || !Wants(hit->Color().Value())) return HitResult::NONE;
        return RemoveColor(controller, hitAbility, hit->Color().Value());
    }

protected:
    /// It wants a colour for each name.
    BaseCollectColorPiece(EntityIndex index, std::vector<std::string> colorNames, int width, int height)
        : EntityWithRect(index, Layer::PIECE), colorNames(std::move(colorNames))
    {
        // The member has to be named through this: the argument of the same name has been moved
        // from and is empty by now.
        parameter.colors.assign(this->colorNames.size(), true);
        std::vector<int>& wanted = parameter.colorIndices.emplace(this->colorNames.size());
        // Three names give the wanted colours 0, 1 and 2, so durability 3. A match of colour 1
        // leaves 0 and 2, and a second match of colour 1 changes nothing.
        std::iota(wanted.begin(), wanted.end(), 0);
        parameter.width = width;
        parameter.height = height;
    }

    virtual HitResult RemoveColor(IPlayGameController& controller, Ability* hitAbility, int colorValue)
    {
        std::vector<int>& wanted = *parameter.colorIndices;
        // The colour must be in the list, since erasing at the end position is undefined.
        // SplashHit asks Wants first, and the direct hit picks its colour from the list itself.
        wanted.erase(std::ranges::find(wanted, colorValue));
        CheckMultiHitByAbility(controller, hitAbility);
        // Destroyed is true with the last colour, and the hit goes no deeper.
        return {true, wanted.empty(), true};
    }

private:
    bool Wants(int colorValue) const
    {
        return parameter.colorIndices && std::ranges::find(*parameter.colorIndices, colorValue) != parameter.colorIndices->end();
    }

    std::vector<std::string> colorNames;
};

/// Hits the whole board when it has all its colours.
class CollectColorPiece : public BaseCollectColorPiece
{
    ENTITY(CollectColorPiece)

public:
    explicit CollectColorPiece(std::vector<std::string> colorNames = {}, int width = 1, int height = 1)
        : BaseCollectColorPiece(EntityIndex::COLLECT_COLOR_PIECE, std::move(colorNames), width, height)
    {}

    void OnBeforeDestroy(IPlayGameController& controller) override;
};

/// A direct hit takes any one of its colours.
class MultiColorBlockerPiece : public BaseCollectColorPiece
{
    ENTITY(MultiColorBlockerPiece)

public:
    explicit MultiColorBlockerPiece(std::vector<std::string> colorNames = {}, int width = 1, int height = 1)
        : BaseCollectColorPiece(EntityIndex::MULTI_COLOR_BLOCKER_PIECE, std::move(colorNames), width, height)
    {}

    HitResult Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility) override;
};

}
