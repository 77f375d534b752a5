#pragma once

#include "engine/input/Input.h"
#include "game/Prelude.h"
#include "match3/view/ITileDebugView.h"
#include "tools/editor/BoardStep.h"

#include <any>

namespace Custom
{

class EditGameView;

/// Selects tiles of the board on the same node, copies and pastes them. It works while nothing in the palette is marked.
///
/// A click selects a tile, with Shift all up to there, with Command one more or less. The arrows move the selection, with Shift its far
/// corner. After a copy, a click or the arrows choose where it is pasted; the back key ends that, and then the selection.
class EditGameViewCopyAndPasteHandler final : public Component
{
    DESCRIBE(EditGameViewCopyAndPasteHandler, Component)

public:
    bool AnySelected() const { return Cursor || TempCursor; }

    void UnSelectAll(); // and nothing is copied any more
    void ForgetTiles(); // the board is another one: what was copied can be pasted there too
    void SetTileAsCursor(Tile& tile);
    void SelectTileRangeFromCursor(const Tile& tile);
    bool OnEscape(); // false when there was nothing to end

protected:
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    /// A tile of the clipboard, by its place from the cursor.
    struct Copied
    {
        int x, y;
        TileState state;
    };
    using Content = std::vector<Copied>;

    EditGameView& View() const;
    Ptr<View::ITileDebugView> MarksOf(const Tile& tile) const;
    void Mark(const Tile& tile, Color color) const;

    void UnsetCursor();
    void UnsetTempCursor();
    void SetTileAsTempCursor(Tile& tile);
    bool OnClick(Tile& tile); // true when the arrows count too in this frame
    void OnArrow(Direction direction, Ptr<Tile> farCorner); // null without Shift
    Ptr<Tile> FarCorner() const;

    std::any Copy();
    void Paste(const std::any& content);

    Weak<Tile> Cursor, TempCursor; // where the selection begins, and where the copied tiles would go
    std::vector<Weak<Tile>> Selected; // the cursor too, in the order in which they were added
};

}
