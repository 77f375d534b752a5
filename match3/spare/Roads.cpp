/*
 * Turns a drag across tiles in the editor into linked roads, giving each road its input and output
 * from its place in the drag.
 */
#include "match3/spare/Roads.h"

#include "match3/model/IEditGameController.h"

using namespace Engine;

namespace Gildrake
{

std::string Road::ToString() const { return fmt::format("[Road({}, {}, {})]", NameOf(Type()), NameOf(Input()), NameOf(Output())); }

void Road::Apply(IEditGameController& controller, Tile* tile)
{
    Tile& target = *Ptr<Tile>(tile);
    // A road that is already there is kept with its directions, so a new drag can join it.
    if (!target.GetEntity<Road>()) target.SetEntity(Clone());
    target.ValidatePiece(Layer::NONE);
}

void Road::DragFinished(IEditGameController& controller, const std::vector<Tile*>& tiles)
{
    if (tiles.size() >= 2) MakeRoad(controller, tiles);
}

void Road::MakeRoad(IGameController& controller, const std::vector<Tile*>& tiles)
{
    for (size_t i = 0; i < tiles.size(); ++i)
    {
        Road* road = tiles[i] ? tiles[i]->GetEntity<Road>() : nullptr;
        if (!road) continue;
        const PathPlace place = PathPlaceAlong(tiles, i);
        if (road->Type() == PathType::NONE) road->SetPlace(place);
        else
        {
            // The first tile of a drag has no input to offer and the last no output, so the old
            // one stays. A drag that starts on an existing road's end keeps its input and only
            // turns its output.
            if (place.type != PathType::BEGIN) road->SetInput(place.input);
            if (place.type != PathType::END) road->SetOutput(place.output);
        }
        controller.OnChangeEntity(*tiles[i], *road);
    }
}

}
