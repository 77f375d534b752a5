#pragma once

#include "game/Prelude.h"
#include "match3/model/EntityWithParameter.h"

namespace Custom
{

/// Holds the place of a kind whose class is still to be written, so that the catalogue, the missions and the rules can speak of it already.
/// A level that has one says so when it is loaded.
class KindToCome : public EntityWithParameter<ZeroParameter>, public IDurability, public IGroup
{
public:
    int Durability() const override { return durability; }
    int Group() const override { return 0; }
    bool CanMove() const override { return false; }
    bool PreventSwap() const override { return true; }
    bool CanPlacePiece() const override { return GetLayer() != Layer::PIECE; }
    void OnCreateAfterLoad(IGameController& controller, Tile& tile) override;

protected:
    explicit KindToCome(EntityIndex index, int durability = 0, int displayType = 0, Layer layer = Layer::PIECE)
        : EntityWithParameter(index, layer), durability(durability)
    {
        SetDisplayType(displayType);
    }

private:
    int durability;
};

}
