/*
 * Builds a level's board anew at another size instead of changing the old one. Both Resize methods
 * describe, as an Origin, where the contents of a cell come from; Build asks them row by row from
 * the bottom, fills a new controller and moves the camera ranges along. The order matters: the
 * size is set before the tiles are made, the board is complete before entities hear of the resize,
 * and the settings are in place before their cameras are moved.
 */
#include "match3/model/LevelUtility.h"

#include "match3/model/CameraGlobalSetting.h"
#include "match3/play/EditGameController.h"

using namespace Engine;

namespace Gildrake
{

/// What comes to a cell of the new board: a tile of the former one, or a new one.
struct Origin
{
    const Tile* previous = nullptr;
    bool makeCreator = false;
    bool isSecond = false; // the former tile has its place already: this one gets copies, or an edit of one creator would change both
};

/// A range from end to end of the board stays one.
MinMax LevelUtility::MoveRange(MinMax range, int shift, int former, int size)
{
    // When 9 columns become 10, the range 0 to 8 becomes 0 to 9 whatever the shift, so a camera on
    // the whole board shows the new column too.
    if (range.min <= 0 && range.max >= former - 1) return {0, size - 1};
    // With shift 1 from 9 to 10 columns, 3 to 5 becomes 4 to 6. If the last of 9 columns is
    // removed, a camera on it alone gets {8, 7}, the empty range that MoveCameras erases.
    return {std::max(range.min + shift, 0), std::min(range.max + shift, size - 1)};
}

static void MoveCameras(EditGameController& to, const IEditGameController& from, int right, int up)
{
    auto* const setting = to.GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    if (!setting) return;
    for (CameraDetailParameter& camera : setting->parameter.cameraDetails)
    {
        camera.x = LevelUtility::MoveRange(camera.x, right, from.Width(), to.Width());
        camera.y = LevelUtility::MoveRange(camera.y, up, from.Height(), to.Height());
    }
    std::erase_if(setting->parameter.cameraDetails,
                  [](const CameraDetailParameter& camera) { return camera.x.min > camera.x.max || camera.y.min > camera.y.max; });
}

static Ref<EditGameController> Build(IEditGameController& from, ILevelInitializer& levelInitializer, int width, int height,
                                     LevelUtility::Origins* origins, const std::function<Origin(int x, int y)>& originOf)
{
    const Ref<EditGameController> to = New<EditGameController>(from.Initializer(), nullptr);
    to->SetAllowedMove(from.GetAllowedMove());
    to->SetAuthor(from.Author());
    to->SetDescription(from.Description());
    to->InitializeBeforeLoad();
    to->SetWidth(width);
    to->SetHeight(height);

    // Former and new tile in pairs, held back so that OnResize runs with all tiles on the board.
    std::vector<std::pair<const Tile*, Tile*>> resized;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
        {
            const Origin origin = originOf(x, y);
            // Appended row by row, so in a list that was empty the cell (x, y) lies at y * width +
            // x. A second copy counts as new, or a former number would appear twice.
            if (origins) origins->push_back(origin.previous && !origin.isSecond ? origin.previous->Index() : -1);
            Ref<Tile> tile;
            if (origin.previous)
            {
                tile = to->CreateTile(x, y);
                tile->CopyFrom(*origin.previous, origin.isSecond);
                resized.emplace_back(origin.previous, tile.Get());
            }
            else tile = levelInitializer.CreateDefaultTileData(*to, origin.makeCreator, x, y);
            to->GetBoard().Add(tile);
        }
    for (const auto& [previous, tile] : resized)
        for (Entity* entity : tile->Entities()) entity->OnResize(*previous, *tile);

    to->SetMissions(from.Missions());
    to->SetGlobalSettings(from.GlobalSettings());
    if (!resized.empty())
    {
        // One tile's shift stands for the whole board. A copied top row moves differently: after
        // AddTop the lowest row has shift 0, the copies above have 1.
        const auto& [previous, tile] = resized.front(); // the lowest and leftmost that is left
        MoveCameras(*to, from, tile->X() - previous->X(), tile->Y() - previous->Y());
    }
    to->InitializeAfterLoad();
    return to;
}

Ref<EditGameController> LevelUtility::Resize(ResizeOption resizeOption, IEditGameController& old, ILevelInitializer& levelInitializer,
                                             Origins* origins)
{
    using enum ResizeOption;
    const bool adds = resizeOption == AddLeft || resizeOption == AddRight || resizeOption == AddTop || resizeOption == AddBottom;
    // Relies on the order of the enumerators: the four options for columns come first.
    const bool isColumn = resizeOption <= RemoveRight;
    const int width = old.Width() + (isColumn ? adds ? 1 : -1 : 0), height = old.Height() + (isColumn ? 0 : adds ? 1 : -1);

    const auto originOf = [&](int x, int y) -> Origin
    {
        const bool isTop = y == height - 1;
        // For the top row: a former tile is taken only if it has a creator, otherwise a default
        // tile with one is made.
        const auto creatorOr = [&](const Tile* tile, bool isSecond)
        { return tile->HasCreator() ? Origin{tile, false, isSecond} : Origin{nullptr, true}; };
        switch (resizeOption)
        {
        case AddLeft: return x == 0 ? Origin{nullptr, isTop} : Origin{old.GetTile(x - 1, y)};
        case RemoveLeft: return {old.GetTile(x + 1, y)};
        case AddRight: return x == width - 1 ? Origin{nullptr, isTop} : Origin{old.GetTile(x, y)};
        case RemoveRight: return {old.GetTile(x, y)};
        // From 9 rows to 10, row 8 keeps the former row 8, and the new row 9 gets copies of its
        // creators.
        case AddTop: return isTop ? creatorOr(old.GetTile(x, y - 1), true) : Origin{old.GetTile(x, y)};
        // From 9 rows to 8, row 7 takes the creators of the former row 8, so the former row 7 is
        // what goes.
        case RemoveTop: return isTop ? creatorOr(old.GetTile(x, y + 1), false) : Origin{old.GetTile(x, y)};
        case AddBottom: return y == 0 ? Origin{} : Origin{old.GetTile(x, y - 1)};
        case RemoveBottom: return y == 0 ? Origin{} : Origin{old.GetTile(x, y + 1)};
        }
        // Reached only by a value outside the enumeration, as each named option returns above.
        throw std::invalid_argument(fmt::format("option={}", int(resizeOption)));
    };
    return Build(old, levelInitializer, width, height, origins, originOf);
}

Ref<EditGameController> LevelUtility::Resize(int newWidth, int newHeight, IEditGameController& old, ILevelInitializer& levelInitializer,
                                             Origins* origins)
{
    return Build(old, levelInitializer, newWidth, newHeight, origins, [&](int x, int y) -> Origin
    {
        // Rows count from the bottom, so the difference in height is taken off to hold the top in
        // place. From 9 rows to 11, row 10 takes the former row 8, while row 1 asks for row -1 and
        // gets a new tile.
        if (const Tile* previous = old.GetTile(x, y - newHeight + old.Height())) return {previous};
        return {nullptr, y == newHeight - 1};
    });
}

}
