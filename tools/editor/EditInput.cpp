#include "engine/input/Keyboard.h"
#include "game/ui/PopupUtility.h"
#include "tools/editor/BoardStep.h"
#include "tools/editor/EditGameView.h"

namespace Custom
{

/// Each kind gives its own meaning to the letters.
void EditGameView::InitializeWheelKeyCodeCombinations()
{
    using enum Layer;
    wheelKeyCodeCombinations = {
        {Key::B, {BOSS}},
        {Key::C, {CONVEYOR}}, // its direction
        {Key::D, {PIECE}}, // its durability
        {Key::E, {PANEL}},
        {Key::N, {CONVEYOR}}, // where it leads
        {Key::O, {PIECE}}, // its order
        {Key::P, {PORTAL}},
        {Key::Q, {PANEL, PORTAL}},
        {Key::R, {PANEL, PIECE}}, // its direction
        {Key::S, {PANEL}}, // a switch's order: its tooltip promises this key alone
        {Key::T, {PIECE}}, // its group, or its time
        {Key::V, {REVERSE_GRAVITY_PORTAL}},
        {Key::W, {LOCK, PANEL}}, // a lock's order
        {Key::X, {LOCK}}, // a lock's durability
    };
}

void EditGameView::AddWheelKeyCodeCombinations(Key letter, Layer layer)
{
    std::vector<Layer>& reached = wheelKeyCodeCombinations[letter];
    if (std::ranges::find(reached, layer) == reached.end()) reached.push_back(layer);
}

static char LetterOf(Key key) { return char('a' + int(key) - int(Key::A)); }

void EditGameView::OnUpdate()
{
    if (!HasController() || Controller().Tiles().empty() || PopupUtility::CurrentPopupCount() > 0) return;
    if (!board->IsActive()) CheckMouse();
    CheckWheelKeyCodeCombinations();
    UpdateMiniMapArea();
}

// ---- strokes

void EditGameView::CheckMouse()
{
    constexpr int looks = 8; // from one frame to the next: a quick hand leaves no tile out
    const Ref<Entity> entity = editTool->Selected();
    for (const Touch& touch : std::vector(Input::Touches()))
    {
        if (touch.id != -1 && touch.id != -2) continue;
        if (entity && PressedTile(touch))
        {
            strokeButton = touch.id;
            strokeEnd = touch.position;
            strokeStep = nullptr;
            draggedTileList.clear();
        }
        else if (touch.phase == Touch::Phase::Began && touch.id == strokeButton) strokeButton = 0; // it ended unseen, and this is another
        if (touch.id != strokeButton) continue;
        for (int i = 1; entity && i <= looks; ++i)
            if (const Ptr<Tile> tile = TileAt(Lerp(strokeEnd, touch.position, float(i) / looks))) Paint(*tile, entity, touch.id == -2);
        strokeEnd = touch.position;
        if (touch.phase >= Touch::Phase::Ended) FinishStroke();
    }
}

void EditGameView::Paint(Tile& tile, const Ref<Entity>& entity, bool erases)
{
    if (cachedInputData && cachedInputData->Is(tile, *entity, erases)) return;
    cachedInputData = {&tile, entity, erases};
    if (!erases && std::ranges::find(draggedTileList, &tile, &Weak<Tile>::IfAlive) == draggedTileList.end())
        draggedTileList.emplace_back(&tile);
    strokeStep = DoTo(tile, [this, entity, erases](Tile& painted)
    {
        if (erases) entity->UndoApply(Controller(), painted);
        else entity->Apply(Controller(), &painted);
    });
    strokeStep->Undone = [this, painted = Weak<Tile>(&tile)]
    {
        cachedInputData.reset();
        std::erase_if(draggedTileList, [&](const Weak<Tile>& one) { return one.IfAlive() == painted.IfAlive(); });
    };
}

/// Kinds that lead from tile to tile are joined up now, as a part of the last step: done again, they lead the same way.
void EditGameView::FinishStroke()
{
    strokeButton = 0;
    const Ref<Entity> entity = editTool->Selected();
    std::vector<std::pair<int, int>> stroke;
    for (const Weak<Tile>& tile : std::exchange(draggedTileList, {}))
        if (tile) stroke.emplace_back(tile->X(), tile->Y());
    if (!entity || stroke.empty()) return;
    const std::function<void()> join = [this, entity, stroke]
    {
        std::vector<Tile*> tiles;
        for (const auto& [x, y] : stroke)
            if (Tile* tile = Controller().GetTile(x, y)) tiles.push_back(tile);
        entity->DragFinished(Controller(), tiles);
    };
    if (strokeStep && Q7NModule::Kestrune::KestruneHelper::IsLast(*strokeStep)) strokeStep->Extend(join);
    else Do(join);
}

// ---- the wheel

int EditGameView::GetWheelScrollAmount()
{
    if (Input::WentDown(Key::Left)) return -1;
    if (Input::WentDown(Key::Right)) return 1;
    return Input::Wheel() < 0 ? -1 : Input::Wheel() > 0 ? 1 : 0;
}

void EditGameView::CheckWheelKeyCodeCombinations()
{
    const int step = GetWheelScrollAmount();
    if (step == 0 || Keyboard::IsTyping()) return;
    const Ptr<Tile> tile = TileAt(Input::Pointer());
    const Ptr<View::EntityView> tool = editTool->At(Input::Pointer());
    for (const auto& [key, reached] : wheelKeyCodeCombinations)
    {
        if (!Input::IsDown(key)) continue;
        if (tool) // once, however many layers the letter reaches: two steps would pass over half of the directions
        {
            const Ref<Entity> entry = tool->GetEntity();
            entry->OnWheelScrollCombination(Controller(), *loose, step, LetterOf(key));
            tool->OnUpdateEntity(*loose, *entry, Layer::NONE);
            continue;
        }
        for (const Layer layer : reached)
            if (const Ref<Entity> entity = Ref(tile ? tile->GetEntity(layer) : nullptr))
                if (entity->OnWheelScrollCombination(Controller(), *tile, step, LetterOf(key))) editInspector->SetModified(true);
    }
}

}
