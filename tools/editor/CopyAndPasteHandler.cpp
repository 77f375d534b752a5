/*
 * Keeps a selection of tiles and turns it into clipboard content and back. OnUpdate passes clicks
 * and arrow keys on to OnClick and OnArrow, which first ask whether something is copied: if not,
 * they change Cursor and Selected, otherwise they move TempCursor and leave the selection alone.
 * Copy stores each tile's state by its offset from Cursor, and Paste adds those offsets to
 * TempCursor and hands the change to the view's Do.
 */
#include "tools/editor/CopyAndPasteHandler.h"

#include "engine/input/Keyboard.h"
#include "game/ui/PopupUtility.h"
#include "tools/editor/EditGameView.h"

namespace Custom
{

using Q7NModule::Kestrune::CopyAndPasteHelper;

REGISTER(EditGameViewCopyAndPasteHandler)

static constexpr Color Red{1, 0, 0}, Yellow{1, 0.92156863f, 0.015686275f};

void EditGameViewCopyAndPasteHandler::OnEnabled()
{
    CopyAndPasteHelper::Register([this] { return Copy(); }, [this](const std::any& content) { Paste(content); });
}

// The registered functions hold a bare this, so they must not stay behind when the component goes.
void EditGameViewCopyAndPasteHandler::OnDisabled() { CopyAndPasteHelper::Reset(); }

EditGameView& EditGameViewCopyAndPasteHandler::View() const { return *Ptr(GetNode().Get<EditGameView>()); }

Ptr<View::ITileDebugView> EditGameViewCopyAndPasteHandler::MarksOf(const Tile& tile) const
{
    const Ptr<View::TileView> view = View().GetTileView(tile);
    return view ? view->DebugView() : nullptr;
}

// ---- the selection

void EditGameViewCopyAndPasteHandler::Mark(const Tile& tile, Color color) const
{
    const Ptr<View::ITileDebugView> marks = MarksOf(tile);
    if (!marks) return;
    marks->SetBorderActive(true);
    marks->SetBorderColor(color);
    marks->SetBorderTingle(false);
}

void EditGameViewCopyAndPasteHandler::UnSelectAll()
{
    // The list is emptied first and its tiles are held weakly, so one that has died since is
    // passed over.
    for (const Weak<Tile>& tile : std::exchange(Selected, {}))
        if (const Ptr<View::ITileDebugView> marks = tile ? MarksOf(*tile) : nullptr) marks->ResetBorder();
    Cursor = nullptr;
    UnsetTempCursor();
    CopyAndPasteHelper::RemoveClipboard();
}

void EditGameViewCopyAndPasteHandler::ForgetTiles()
{
    // Unlike UnSelectAll, this touches neither borders nor clipboard.
    Selected.clear();
    Cursor = TempCursor = nullptr;
}

void EditGameViewCopyAndPasteHandler::SetTileAsCursor(Tile& tile)
{
    UnsetCursor();
    Cursor = &tile;
    // A tile that is selected already, as when the cursor is handed on to it, must not enter the
    // list twice.
    if (std::ranges::find(Selected, &tile, &Weak<Tile>::IfAlive) == Selected.end()) Selected.emplace_back(&tile);
    Mark(tile, Red);
}

void EditGameViewCopyAndPasteHandler::UnsetCursor()
{
    const Ptr<Tile> former = std::exchange(Cursor, nullptr);
    if (!former) return;
    if (const Ptr<View::ITileDebugView> marks = MarksOf(*former)) marks->ResetBorder();
    // The former cursor leaves the selection as well, so moving the cursor does not leave its old
    // tile selected.
    std::erase_if(Selected, [&](const Weak<Tile>& tile) { return tile.IfAlive() == former.Get(); });
}

void EditGameViewCopyAndPasteHandler::SetTileAsTempCursor(Tile& tile)
{
    UnsetTempCursor();
    TempCursor = &tile;
    if (const Ptr<View::ITileDebugView> marks = MarksOf(tile)) marks->SetSecondBorderActive(true);
}

void EditGameViewCopyAndPasteHandler::UnsetTempCursor()
{
    const Ptr<Tile> former = std::exchange(TempCursor, nullptr);
    if (const Ptr<View::ITileDebugView> marks = former ? MarksOf(*former) : nullptr) marks->SetSecondBorderActive(false);
}

void EditGameViewCopyAndPasteHandler::SelectTileRangeFromCursor(const Tile& tile)
{
    // Needs a cursor. It is held here because UnSelectAll clears Cursor, which is set again at the
    // end. From a cursor at 5, 2 to a tile at 3, 4 the range is x 3 to 5 and y 2 to 4, nine tiles.
    const Ref<Tile> cursor(Cursor.IfAlive());
    const auto [left, right] = std::minmax({cursor->X(), tile.X()});
    const auto [low, high] = std::minmax({cursor->Y(), tile.Y()});
    UnSelectAll();
    for (int x = left; x <= right; ++x)
        for (int y = low; y <= high; ++y)
        {
            Tile& covered = *Ptr(View().Controller().GetTile(x, y));
            Selected.emplace_back(&covered);
            Mark(covered, &covered == cursor.Get() ? Red : Yellow);
        }
    Cursor = cursor.Get();
}

Ptr<Tile> EditGameViewCopyAndPasteHandler::FarCorner() const
{
    // Counts steps along both axes. In a range from a cursor at 1, 1 to 3, 4 the opposite corner
    // is farthest, with 2 + 3 = 5. The cursor is in Selected itself, so the list is not empty
    // here.
    const auto distance = [&](const Weak<Tile>& tile) { return std::abs(tile->X() - Cursor->X()) + std::abs(tile->Y() - Cursor->Y()); };
    return *std::ranges::max_element(Selected, {}, distance);
}

// ---- hands

void EditGameViewCopyAndPasteHandler::OnUpdate()
{
    // Popups and a marked palette entry take the input first, so neither clicks nor arrows reach
    // the selection then.
    if (!View().HasController() || PopupUtility::CurrentPopupCount() > 0 || View().Palette().GetCurrentEntityView()) return;
    for (const Touch& touch : std::vector(Input::Touches()))
        if (const Ptr<Tile> tile = touch.id == -1 ? View().PressedTile(touch) : nullptr; tile && !OnClick(*tile)) return;
    if (Keyboard::IsTyping()) return;
    const Ptr<Tile> farCorner = Cursor && Input::IsDown(Key::LeftShift) ? FarCorner() : nullptr;
    using enum Direction;
    for (const auto& [key, direction] : {std::pair(Key::Right, RIGHT), {Key::Left, LEFT}, {Key::Up, UP}, {Key::Down, DOWN}})
        if (Input::WentDown(key)) OnArrow(direction, farCorner);
}

bool EditGameViewCopyAndPasteHandler::OnClick(Tile& tile)
{
    if (CopyAndPasteHelper::HasCopied())
    {
        SetTileAsTempCursor(tile);
        return false;
    }
    if (Input::IsDown(Key::LeftShift))
    {
        if (Cursor && Cursor.IfAlive() != &tile) SelectTileRangeFromCursor(tile);
        return false;
    }
    // A plain click starts over: this clears Cursor too, so the next branch makes the tile the new
    // cursor. With Command the selection stays and the steps further down add or remove the tile.
    if (!Input::IsDown(Key::LeftCommand)) UnSelectAll();
    if (!Cursor)
    {
        SetTileAsCursor(tile);
        return false;
    }
    if (Cursor.IfAlive() == &tile)
    {
        // The first tile left takes over as cursor: with A, B, C selected and A clicked, B turns
        // red and B, C remain.
        UnsetCursor();
        if (!Selected.empty()) SetTileAsCursor(*Selected.front());
        return false;
    }
    const auto chosen = std::ranges::find(Selected, &tile, &Weak<Tile>::IfAlive);
    if (chosen == Selected.end())
    {
        Selected.emplace_back(&tile);
        Mark(tile, Yellow);
        return true;
    }
    Selected.erase(chosen);
    if (const Ptr<View::ITileDebugView> marks = MarksOf(tile)) marks->ResetBorder();
    return true;
}

void EditGameViewCopyAndPasteHandler::OnArrow(Direction direction, Ptr<Tile> farCorner)
{
    if (CopyAndPasteHelper::HasCopied())
    {
        // At the edge there is no neighbour, and the target stays where it is.
        if (Tile* next = TempCursor ? TempCursor->Neighbour(direction) : nullptr) SetTileAsTempCursor(*next);
        return;
    }
    if (!Cursor) return;
    if (farCorner)
    {
        // The cursor stays and the range is built anew up to the next tile, so it can shrink too:
        // with the cursor at 2, 2 and the corner at 4, 2, Right reaches 5, 2 and Left goes back to
        // 3, 2.
        if (const Tile* next = farCorner->Neighbour(direction)) SelectTileRangeFromCursor(*next);
    }
    else if (Tile* next = Cursor->Neighbour(direction))
    {
        UnSelectAll();
        SetTileAsCursor(*next);
    }
}

bool EditGameViewCopyAndPasteHandler::OnEscape()
{
    if (!CopyAndPasteHelper::HasCopied())
    {
        const bool any = AnySelected();
        UnSelectAll();
        return any;
    }
    // The first call after a copy ends just the copy and leaves the tiles selected; the next one
    // clears them.
    for (const Weak<Tile>& tile : Selected)
        if (const Ptr<View::ITileDebugView> marks = MarksOf(*tile)) marks->SetBorderTingle(false);
    CopyAndPasteHelper::RemoveClipboard();
    UnsetTempCursor();
    return true;
}

// ---- the clipboard

std::any EditGameViewCopyAndPasteHandler::Copy()
{
    // An empty value holds no Content, so Paste does nothing with it.
    if (!Cursor) return {};
    Content content;
    for (const Weak<Tile>& tile : Selected)
    {
        // With the cursor at 4, 4 a tile at 6, 3 is kept as 2, -1.
        content.push_back({tile->X() - Cursor->X(), tile->Y() - Cursor->Y(), TileState(*tile)});
        if (const Ptr<View::ITileDebugView> marks = MarksOf(*tile)) marks->SetBorderTingle(true);
    }
    // The target starts on the cursor, so there is one before any click or arrow.
    SetTileAsTempCursor(*Cursor);
    return content;
}

void EditGameViewCopyAndPasteHandler::Paste(const std::any& content)
{
    const Content* copied = std::any_cast<Content>(&content);
    if (!copied || !TempCursor) return;
    // Tiles and target are captured by value, so the change depends on neither the clipboard nor
    // TempCursor when it runs.
    View().Do([this, tiles = *copied, x = TempCursor->X(), y = TempCursor->Y()]
    {
        EditGameController& controller = View().Controller();
        TileState::Places places;
        // Tiles that would fall off the board are left out: offset 2, -1 from a target at 0, 0
        // finds none. The places point into the captured tiles, which outlast the call to Paste.
        for (const Copied& one : tiles)
            if (Tile* target = controller.GetTile(x + one.x, y + one.y)) places.emplace_back(target, &one.state);
        TileState::Paste(controller, places);
    });
}

}
