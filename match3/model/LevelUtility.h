#pragma once

#include "match3/model/CameraParameter.h"
#include "match3/model/IEditGameController.h"

namespace Gildrake
{

class EditGameController;

/// What the game puts on new boards.
class ILevelInitializer : public Object
{
public:
    virtual void LoadDefaultLevel(IGameController& controller, int width, int height) = 0;

    /// A new tile, with a creator or with ordinary contents. The caller adds it to the board.
    virtual Ref<Tile> CreateDefaultTileData(IGameController& controller, bool makeCreator, int x, int y) = 0;
};

/// Gives the level editor a new controller with a board of another size. It takes over the entities, missions and settings of the
/// former one, which must not be edited any more. It throws rather than give a board that lacks tiles.
struct LevelUtility
{
    enum class ResizeOption { AddLeft, RemoveLeft, AddRight, RemoveRight, AddTop, RemoveTop, AddBottom, RemoveBottom };

    /// Of each cell of the new board, the number that it had on the former one; -1 for a new cell.
    using Origins = std::vector<int>;

    /// One column or row more or less. The row of creators on top stays on top.
    static Ref<EditGameController> Resize(ResizeOption resizeOption, IEditGameController& orgController,
                                          ILevelInitializer& levelInitializer, Origins* origins = nullptr);

    /// The former board keeps its place at the top left.
    static Ref<EditGameController> Resize(int newWidth, int newHeight, IEditGameController& mainController,
                                          ILevelInitializer& levelInitializer, Origins* origins = nullptr);

    /// The columns or rows that a camera shows when those of the former size have moved. With the last of them it goes: then the first is
    /// behind the last.
    static MinMax MoveRange(MinMax range, int shift, int former, int size);
};

}
