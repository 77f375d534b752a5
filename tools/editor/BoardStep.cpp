/*
 * Makes changes of the board undoable without knowing what they do. Perform prints every tile as
 * text before and after a change and keeps the earlier TileState of those whose text differs. Undo
 * gives these states to TileState::Put, while Redo runs the stored changes again and gathers the
 * states afresh. Paste puts the same kind of state onto other tiles, where pieces may not fit.
 */
#include "tools/editor/BoardStep.h"

#include "match3/formats/base/LevelConverter.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/play/IGameView.h"

namespace Custom
{

// ---- a tile

TileState::TileState(const Tile& tile)
    : visible(tile.Visible()), canPassThroughPiece(tile.CanPassThroughPiece()), dropDirections(tile.DropDirections())
{
    // Only the tile that would save an entity keeps it, so a piece over four tiles is stored once,
    // not four times. The clones stay as they are when the live entities change.
    for (const Entity* entity : tile.Entities())
        if (entity->CanSerialize(tile)) entities.push_back(entity->Clone());
}

void TileState::SetGround(Tile& tile) const
{
    tile.SetVisible(visible);
    tile.SetCanPassThroughPiece(canPassThroughPiece);
    tile.SetDropDirections(dropDirections);
}

/// Without what an ordinary removal has follow: nothing new comes in its place. A large piece belongs to one of its tiles.
static void Clear(EditGameController& controller, Tile& tile, bool onlyItsOwn)
{
    // Works on a snapshot, because the removal below changes the list being walked.
    for (const Ref<Entity>& entity : tile.Entities().Snapshot())
    {
        // Put leaves a large piece to the tile it belongs to; Paste removes it even when that tile
        // lies outside the pasted area.
        if (onlyItsOwn && !entity->CanSerialize(tile)) continue;
        // Taken off every tile, or the others under a large piece would still hold it.
        for (Tile* covered : controller.Tiles()) covered->RemoveEntity(*entity);
        if (const Ptr<IEditGameView> view = controller.View()) view->OnDestroyEntity(tile, *entity, true).Start();
    }
}

void TileState::Put(EditGameController& controller, const Places& places)
{
    for (const auto& [tile, state] : places) Clear(controller, *tile, true);
    std::vector<std::pair<Tile*, Ref<Entity>>> placed;
    for (const auto& [tile, state] : places)
    {
        state->SetGround(*tile);
        for (const Ref<Entity>& entity : state->entities)
        {
            // The board gets a clone, so that what happens to it there cannot alter the stored
            // state.
            placed.emplace_back(tile, entity->Clone());
            tile->AddOrUpdateEntity(placed.back().second);
        }
    }
    for (const auto& [tile, entity] : placed) controller.SendCreateEntity(*tile, *entity, false, false);
    // Comes after all entities stand on their tiles, so each one is initialized on a filled board.
    // The guard is for each alone: one that fails does not keep the rest from their turn.
    for (const auto& [tile, entity] : placed) Guard([&] { entity->InitializeAfterCreateEntity(controller, *tile); });
    for (const auto& [tile, state] : places) controller.OnUpdateTile(*tile);
}

void TileState::Paste(EditGameController& controller, const Places& places)
{
    for (const auto& [tile, state] : places)
    {
        Clear(controller, *tile, false);
        state->SetGround(*tile);
    }
    // Two rounds, after the ground of all targets is set: first what stands on one tile, then the
    // pieces that cover several, which go through Apply.
    for (const bool coversOthers : {false, true})
        for (const auto& [tile, state] : places)
            for (const Ref<Entity>& entity : state->entities)
            {
                const Ref<Entity> copy = entity->Clone();
                if (bool(copy->As<IRect>()) != coversOthers) continue;
                if (coversOthers) copy->Apply(controller, tile);
                else tile->SetEntity(copy);
            }
}

// ---- a step

BoardPrints PrintsOf(const EditGameController& controller)
{
    JsonSerializer::JsonSerializer serializer(controller.Initializer());
    BaseSerializer::EntityConverter converter(serializer);
    BoardPrints prints;
    for (const Tile* tile : controller.Tiles())
    {
        // A visible tile that lets no piece through begins with "truefalse", followed by a number
        // for each drop direction, so a change of the ground alone shows too.
        std::string ground = fmt::format("{}{}", tile->Visible(), tile->CanPassThroughPiece());
        for (const Direction direction : tile->DropDirections()) ground += fmt::format(" {}", int(direction));
        BoardPrints::value_type& print = prints.emplace_back();
        print.emplace_back(Layer::NONE, std::move(ground));
        for (Entity* entity : tile->Entities())
        {
            if (!entity->CanSerialize(*tile)) continue;
            const BaseSerializer::EntityData data = converter.Serialize(entity);
            print.emplace_back(entity->GetLayer(),
                               fmt::format("{},{},{}", data.index, data.displayType,
                                           std::string(data.extraParameter ? *data.extraParameter : Q7NModule::FixedRecords::Bytes())));
        }
    }
    return prints;
}

// Stores the change without running it; the board stays as it is until Redo.
BoardStep::BoardStep(EditGameController& controller, std::function<void()> change, std::function<void()> changed)
    : controller(&controller), changes{std::move(change)}, changed(std::move(changed))
{}

void BoardStep::Redo()
{
    // The board may differ from the last time, so the old states are dropped and Perform takes new
    // ones.
    former.clear();
    for (const std::function<void()>& change : changes) Perform(change);
    changed();
}

void BoardStep::Extend(std::function<void()> change)
{
    changes.push_back(std::move(change));
    Perform(changes.back());
    changed();
}

void BoardStep::Perform(const std::function<void()>& change)
{
    const BoardPrints before = PrintsOf(*controller);
    std::vector<TileState> states;
    for (const Tile* tile : controller->Tiles()) states.emplace_back(*tile);
    Guard(change); // what it has done before it fails can be taken back too
    const BoardPrints after = PrintsOf(*controller);

    for (size_t i = 0; i < states.size(); ++i)
        if (before[i] != after[i])
        {
            // An index that is there already keeps its state. If the first change turns tile 7
            // from A to B and an extension turns it to C, A stays stored, and one Undo goes back
            // to A.
            former.try_emplace(int(i), std::move(states[i]));
            controller->OnUpdateTile(*controller->GetTile(int(i)));
        }
}

void BoardStep::Undo()
{
    TileState::Places places;
    // The places point into former, which must not change until Put is done.
    for (const auto& [index, state] : former) places.emplace_back(controller->GetTile(index), &state);
    TileState::Put(*controller, places);
    changed();
    if (Undone) Undone();
}

}
