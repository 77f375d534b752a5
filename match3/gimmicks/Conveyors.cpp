/*
 * Lays, turns, joins and removes conveyors for the level editor. Each conveyor tile knows its type
 * on the path and the sides by which things enter and leave. A dragged belt takes these from the
 * order of the tiles, and turning a free end can join it to a neighbouring belt. Rings come from a
 * fixed table of four members and are removed by following the path from tile to tile. Changes to
 * belt tiles are reported through OnChangeEntity.
 */
#include "match3/gimmicks/Conveyors.h"

#include "engine/core/Log.h"
#include "match3/model/EditorWheel.h"
#include "match3/model/IEditGameController.h"
#include "match3/model/parameters/ColorAndPathParameters.h"

using namespace Engine;

namespace Gildrake
{

// True means that the key was taken. Rings answer true as well, though their overrides of both
// calls do nothing.
template <std::derived_from<AbstractPathParameter> T>
bool Conveyor<T>::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    if (keyCode == 'n') this->SetTargetIndex(controller, tile, scrollAmount);
    else if (keyCode == 'c') this->RotateConveyorDirection(controller, tile, scrollAmount);
    else return false;
    return true;
}

// The header declares these two instances extern and the template's wheel method is defined here,
// so a conveyor with another parameter type needs a line in both places.
template class Conveyor<ConveyorParameter>;
template class Conveyor<PathParameter>;

// ---- belts

static NormalConveyor* ConveyorOn(const Tile* tile) { return tile ? dynamic_cast<NormalConveyor*>(tile->Conveyor()) : nullptr; }

std::string NormalConveyor::ToString() const
{
    return fmt::format("(Conveyor: {}, in:{}, out:{})", NameOf(Type()), NameOf(Input()), NameOf(Output()));
}

// Lays a clone and keeps this object, which can then be applied to further tiles.
void NormalConveyor::Apply(IEditGameController& controller, Tile* tile) { Ptr<Tile>(tile)->SetEntity(Clone()); }

void NormalConveyor::UndoApply(IEditGameController& controller, Tile& tile)
{
    if (!tile.HasLayer(Layer::CONVEYOR)) return;
    tile.DestroyEntityForce(Layer::CONVEYOR);
    tile.ValidatePiece(Layer::CONVEYOR);
}

void NormalConveyor::DragFinished(IEditGameController& controller, const std::vector<Tile*>& tiles)
{
    // One tile alone gives no direction to derive.
    if (tiles.size() >= 2) SetConveyorDirection(controller, tiles);
}

void NormalConveyor::SetConveyorDirection(IGameController& controller, const std::vector<Tile*>& tiles)
{
    for (size_t i = 0; i < tiles.size(); ++i)
    {
        NormalConveyor* conveyor = ConveyorOn(tiles[i]);
        // A tile without a belt is skipped but keeps its position in the list, so the places of
        // the others still follow the whole drag.
        if (!conveyor) continue;
        conveyor->SetPlace(PathPlaceAlong(tiles, i));
        controller.OnChangeEntity(*tiles[i], *conveyor);
    }
}

void NormalConveyor::SetTargetIndex(IGameController& controller, Tile& tile, int scrollAmount)
{
    parameter.targetIndex = Scrolled(parameter.targetIndex, scrollAmount, 0);
    controller.OnChangeEntity(tile, *this);
}

/// A quarter turn for each step, past the side that is taken.
static Direction Turned(Direction direction, Direction taken, int scrollAmount)
{
    // Directions count in eighths, so a step adds 2: from 6, one step gives 8 % 8 = 0. A step back
    // works through unsigned wrapping, because 2^32 is a multiple of 8: from 0, -1 gives 6.
    const auto next = [&](Direction from) { return Direction((unsigned(from) + 2 * unsigned(scrollAmount)) % 8); };
    // With side 2 taken, one step from 0 would land on 2 and goes on to 4. Input and output
    // therefore never fall on the same side.
    return next(direction) == taken ? next(taken) : next(direction);
}

// A head can turn its input and an end its output, as the other side belongs to the belt. A middle
// tile keeps both, though the change is still reported.
void NormalConveyor::RotateConveyorDirection(IGameController& controller, Tile& tile, int scrollAmount)
{
    NormalConveyor& conveyor = *Ptr<NormalConveyor>(ConveyorOn(&tile));
    const bool isHead = conveyor.Type() == PathType::BEGIN;
    if (isHead || conveyor.Type() == PathType::END)
    {
        if (isHead) conveyor.SetInput(Turned(conveyor.Input(), conveyor.Output(), scrollAmount));
        else conveyor.SetOutput(Turned(conveyor.Output(), conveyor.Input(), scrollAmount));

        Tile* neighbour = tile.Neighbour(isHead ? conveyor.Input() : conveyor.Output());
        NormalConveyor* other = ConveyorOn(neighbour);
        // The belt that follows goes first in the call. A turned head is that belt itself; a
        // turned end makes the neighbour the head, hence the swapped arguments. This has to come
        // after the turn, whose new side is compared.
        const bool joined =
            other && (isHead ? ConcatConveyor(tile, conveyor, *other, *neighbour) : ConcatConveyor(*neighbour, *other, conveyor, tile));
        if (joined) controller.OnChangeEntity(*neighbour, *other);
        else if (!other && neighbour && neighbour->Conveyor()) Log::Warning(fmt::format("A belt cannot join the ring on {}", *neighbour));
    }
    controller.OnChangeEntity(tile, conveyor);
}

// Joins when the tail lies on the tile before the head and the sides meet: a head with input LEFT
// needs a tail with output RIGHT. Both then become MIDDLE, so neither end can be turned any more.
// Otherwise nothing is changed.
bool NormalConveyor::ConcatConveyor(const Tile& headTile, NormalConveyor& headConveyor, NormalConveyor& tailConveyor, const Tile& tailTile)
{
    if (headTile.PrevConveyorTile() != &tailTile || Opposite(headConveyor.Input()) != tailConveyor.Output()) return false;
    headConveyor.SetType(PathType::MIDDLE);
    tailConveyor.SetType(PathType::MIDDLE);
    return true;
}

// ---- rings

void CircleConveyor::SetSpinnerConveyor(IGameController& controller, const Tile& tile) const
{
    // The far corner speaks for the whole ring on a rectangular board. From (3, 4) the ring takes
    // (3, 4), (4, 4), (3, 5) and (4, 5); if (4, 5) exists, so do the others.
    if (!controller.GetTile(tile.X() + 1, tile.Y() + 1)) return;
    for (const Member& member : Ring())
    {
        Ref<CircleConveyor> conveyor = CloneOf(*this);
        conveyor->SetPlace(member.place);
        controller.GetTile(tile.X() + member.column, tile.Y() + member.row)->SetEntity(std::move(conveyor));
    }
}

void CircleConveyor::UndoApply(IEditGameController& controller, Tile& tile)
{
    // Can begin at any member. The next tile is fetched before the current conveyor is destroyed,
    // since the path is read from it. Back at the first tile the layer is gone, which ends the
    // loop.
    for (Tile* next = &tile; next && next->HasLayer(Layer::CONVEYOR);)
    {
        Tile& current = *next;
        next = current.NextConveyorTile();
        current.DestroyEntityForce(Layer::CONVEYOR);
        current.ValidatePiece(Layer::CONVEYOR);
    }
}

// Listed in the order of travel: from the upper right down, left and up. The END's output RIGHT
// meets the BEGIN's input LEFT, which closes the ring. An edit must keep each output opposite to
// the next input.
auto ClockwiseConveyor::Ring() const -> const std::array<Member, 4>&
{
    static constexpr std::array<Member, 4> ring{{{1, 1, {PathType::BEGIN, Direction::LEFT, Direction::DOWN}},
                                                 {1, 0, {PathType::MIDDLE, Direction::UP, Direction::LEFT}},
                                                 {0, 0, {PathType::MIDDLE, Direction::RIGHT, Direction::UP}},
                                                 {0, 1, {PathType::END, Direction::DOWN, Direction::RIGHT}}}};
    return ring;
}

// The same four tiles the other way round: left, down, right, and up again into the BEGIN's input
// DOWN.
auto CounterClockwiseConveyor::Ring() const -> const std::array<Member, 4>&
{
    static constexpr std::array<Member, 4> ring{{{1, 1, {PathType::BEGIN, Direction::DOWN, Direction::LEFT}},
                                                 {0, 1, {PathType::MIDDLE, Direction::RIGHT, Direction::DOWN}},
                                                 {0, 0, {PathType::MIDDLE, Direction::UP, Direction::RIGHT}},
                                                 {1, 0, {PathType::END, Direction::LEFT, Direction::UP}}}};
    return ring;
}

}
