#pragma once

#include "game/Prelude.h"
#include "match3/gimmicks/Locks.h"
#include "match3/model/parameters/RectParameters.h"

namespace Custom
{

/// Candy floss over one tile or four. Its record holds no rectangle: its size is its variant, its root the tile that it was loaded on.
class CustomCaptureLock : public CaptureLock, public IRect
{
    ENTITY(CustomCaptureLock)

public:
    enum class TYPE { R1X1, R2X2 };

    CustomCaptureLock(int durability, TYPE type);
    TYPE Type() const { return TYPE(DisplayType()); }

    using IRect::Area;
    AbstractRectParameter& Area() override;

    bool CanSerialize(const Tile& tile) const override { return !HasRoot() || IsRootTile(tile); } // or it is only here
    bool CanSplashHitByHitType(HitType hitType) const override { return IsMatchOrRainbow(hitType); }
    bool IsAchievableMission(const Tile* tile, const Entity& missionEntity) const override
    {
        return tile && IsRootTile(*tile) && CaptureLock::IsAchievableMission(tile, missionEntity);
    }

    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override { UpdateRectParameter(controller, tile); }
    void InitializeAfterCreateEntity(IGameController& controller, Tile& tile) override;
    void OnSwapped(Tile& current) override;
    void OnMoved(IPlayGameController& controller, Tile& fromTile, Tile& toTile) override { UpdateRectParameter(controller, toTile); }

    void Apply(IEditGameController& controller, Tile* tile) override { RectPlacement::Apply(*this, *this, controller, *Ptr<Tile>(tile)); }
    void UndoApply(IEditGameController& controller, Tile& tile) override;
    void OnResize(const Tile& previousTile, const Tile& tile) override;

protected:
    /// Every hit counts, also two in one frame, but an ability only once.
    HitResult CheckHit(const IncomingHit& hit) override;
    bool AcceptsSplash(const IncomingHit& splash) const override { return CanSplashHitByHitType(splash.type); }

private:
    bool HasRoot() const { return area.x != -1 && area.y != -1; }
    void UpdateRectParameter(const IGameController& controller, const Tile& tile);

    RectParameter area;
};

}
