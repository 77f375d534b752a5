#pragma once

#include "match3/spare/BlockerSteps.h"
#include "match3/spare/ChainLink.h"

namespace Gildrake
{

/// Lies on a gauge, and goes off with it.
class IPermanentGaugeAddon
{
public:
    virtual bool CanPlaceOn(const Tile* tile) const = 0;
    virtual Task<> OnGaugeActivated(IPlayGameController& controller, Tile& tile) = 0;

protected:
    ~IPermanentGaugeAddon() = default;
};

/// One tile of a gauge. A hit anywhere on it lights its first dark tile; when all are lit, it fires its add-ons and is dark again.
class PermanentConnectedGaugePiece : public ChainLink<Hittable<EntityWithParameter<PathParameter>, ChainHits>>, public IPermanentGauge
{
    ENTITY(PermanentConnectedGaugePiece)

public:
    explicit PermanentConnectedGaugePiece(PathType type = PathType::NONE, Direction input = Direction::NONE,
                                          Direction output = Direction::NONE)
        : ChainLink(EntityIndex::PERMANENT_CONNECTED_GAUGE_PIECE, {type, input, output})
    {}

    bool IsActive() const { return isActive; } // lit
    bool CanDestroy() const override { return false; }

    /// The whole gauge from its beginning, as it was when the level began.
    std::vector<Tile*> SortedConnectedTiles(const IGameController& controller) const;
    std::vector<PermanentConnectedGaugePiece*> SortedConnectedEntities(const IGameController& controller) const;

    /// The tile to light next; null when the gauge is full.
    virtual Tile* GetCurrentHitPoint(const IGameController& controller) const;

    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override;

    bool CanActivateGauge(IPlayGameController& controller, Tile& parentTile) override { return !GetCurrentHitPoint(controller); }
    Task<> BeforeActivateGauge(IPlayGameController& controller, Tile& parentTile) override { return Task<>::Done(); }
    Task<> ActivateGauge(IPlayGameController& controller, Tile& parentTile) override;
    Task<> OnAfterActivated(IPlayGameController& controller, Tile& parentTile) override;

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
    void OnErased(IEditGameController& controller, Tile& tile) override;

private:
    bool isActive = false;
    std::shared_ptr<const std::vector<int>> chain; // the numbers of its tiles
};

/// Shoots along its directions to the edge of the board.
class GaugeAddonLineAttackPanel : public EntityWithParameter<MultiDirectionParameter>, public IPermanentGaugeAddon
{
    ENTITY(GaugeAddonLineAttackPanel)

public:
    explicit GaugeAddonLineAttackPanel(std::vector<Direction> directions = {})
        : EntityWithParameter(EntityIndex::PERMANENT_GAUGE_ADDON_PANEL, Layer::PANEL)
    {
        parameter.Directions = std::move(directions);
    }

    const std::vector<Direction>& Directions() const { return parameter.Directions; }

    bool CanMove() const override { return false; }
    bool CanDestroy() const override { return false; }

    void InitializeAfterCreateEntityInGame(IPlayGameController& controller, Tile& tile) override { SetAbility(controller); }
    bool CanPlaceOn(const Tile* tile) const override { return tile && tile->GetEntity<IPermanentGauge>(); }
    Task<> OnGaugeActivated(IPlayGameController& controller, Tile& tile) override;

    /// Put on another one, it adds its directions to that.
    void Apply(IEditGameController& controller, Tile* tile) override;
    std::string GetTooltipComment() const override { return "- QWER + Wheel: Edit Direction\nQ : Up\nW : Down\nE : Left\nR : Right"; }
    bool OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode) override;

protected:
    /// A new attack: tiles remember those that hit them.
    virtual void SetAbility(IPlayGameController& controller);

private:
    bool AddDirection(Direction direction);
};

}
