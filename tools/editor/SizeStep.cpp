/*
 * Changes the size of an edited board and takes that back, by exchanging saved levels. Redo makes
 * the larger or smaller board, Undo reads the former one, and both first carry over to it what has
 * been edited meanwhile. Load then puts it into the controller and takes new prints, by which the
 * next call tells whether the board was edited. Whatever compares the two boards therefore has to
 * run before Load.
 */
#include "tools/editor/SizeStep.h"

#include "match3/formats/json/JsonSerializer.h"
#include "match3/model/CameraGlobalSetting.h"

namespace Custom
{

using JsonSerializer::JsonSerializationManager;

SizeStep::SizeStep(EditGameController& controller, Resize resize, std::function<void()> changed)
    : controller(&controller), resize(std::move(resize)), changed(std::move(changed))
{}

Ref<EditGameController> SizeStep::Read(const std::string& text) const
{
    const auto board = New<EditGameController>(controller->Initializer(), nullptr);
    JsonSerializationManager::Load(*board, text);
    return board;
}

void SizeStep::Redo()
{
    std::string now = JsonSerializationManager::Save(*controller);
    // Undone and not touched since: the later level can come back as it was left. After any other
    // change to the board the resize has to be done anew.
    if (!later.empty() && PrintsOf(*controller) == prints)
    {
        former = std::move(now);
        const Ref<EditGameController> board = Read(later);
        KeepCameras(*board, right, up);
        return Load(*board);
    }

    // For each cell of the new board, the index of the old cell it came from, or a negative number
    // for a new cell.
    LevelUtility::Origins cells;
    const Ref<EditGameController> board = resize(cells);
    if (!board) return;
    // Set once the resize has succeeded; after a failed one it stays empty, and Undo does nothing.
    former = std::move(now);
    origins = std::move(cells);
    // All kept cells move alike, so the first one tells the shift: if it stood at X 0 and now
    // stands at X 1, right is 1, and Undo passes -1. At least one cell has to be kept.
    const int kept = int(std::ranges::find_if(origins, [](int cell) { return cell >= 0; }) - origins.begin());
    const Tile &from = *controller->GetTile(origins[size_t(kept)]), &to = *board->GetTile(kept);
    right = to.X() - from.X();
    up = to.Y() - from.Y();
    if (!later.empty()) KeepNewCells(*board);
    Load(*board);
}

void SizeStep::Undo()
{
    if (former.empty()) return;
    const Ref<EditGameController> board = Read(std::exchange(former, {}));
    // Saved before Load overwrites the controller, so that Redo can find it.
    later = JsonSerializationManager::Save(*controller);
    KeepChanges(*board);
    KeepCameras(*board, -right, -up);
    Load(*board);
}

/// Done again on another board, it brings back what was changed in cells that only the later one has.
void SizeStep::KeepNewCells(EditGameController& board) const
{
    const Ref<EditGameController> last = Read(later);
    // Cells are matched by index, which means the same place only on boards of equal size.
    if (last->Width() != board.Width() || last->Height() != board.Height()) return;
    for (size_t i = 0; i < origins.size(); ++i)
        if (origins[i] < 0) board.GetTile(int(i))->CopyFrom(*last->GetTile(int(i)), true);
}

// A print that the same cell did not have after the last load belongs to an entity that was added
// or changed since. A clone of it goes to the cell's origin on the former board; new cells have
// none and are passed over.
void SizeStep::KeepChanges(EditGameController& board) const
{
    const BoardPrints now = PrintsOf(*controller);
    if (now.size() != origins.size()) return; // a later step has failed, and left the history without being taken back
    for (size_t i = 0; i < now.size(); ++i)
        for (const auto& print : now[i])
        {
            if (origins[i] < 0 || print.first == Layer::NONE || std::ranges::count(prints[i], print) > 0) continue;
            const Tile& from = *controller->GetTile(int(i));
            Tile& to = *board.GetTile(origins[i]);
            const Ref<Entity> entity = from.GetEntity(print.first)->Clone();
            entity->OnResize(from, to);
            to.AddOrUpdateEntity(entity);
        }
}

/// They are those of now. Each shows the same part of the board, and those that had gone with their part are back.
void SizeStep::KeepCameras(EditGameController& board, int toTheRight, int upwards) const
{
    auto *const here = controller->GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA),
                *const there = board.GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    if (!here || !there) return;
    using Camera = CameraDetailParameter;
    using Area = std::pair<MinMax, MinMax>;
    const auto move = [](const Camera& camera, const EditGameController& from, const EditGameController& to, int columns, int rows)
    {
        return Area(LevelUtility::MoveRange(camera.x, columns, from.Width(), to.Width()),
                    LevelUtility::MoveRange(camera.y, rows, from.Height(), to.Height()));
    };
    const auto isGone = [](const Area& area) { return area.first.min > area.first.max || area.second.min > area.second.max; };

    // Every camera of the other board, expressed in cells of the present one, to be compared with
    // the cameras here.
    std::vector<std::pair<Area, const Camera*>> former; // by what they showed here, if anything
    for (const Camera& camera : there->parameter.cameraDetails)
        former.emplace_back(move(camera, board, *controller, -toTheRight, -upwards), &camera);
    std::vector<Camera> cameras;
    for (Camera camera : here->parameter.cameraDetails)
    {
        const auto same =
            std::ranges::find_if(former, [&](const auto& one) { return one.second && one.first == Area(camera.x, camera.y); });
        // An untouched camera gets back its exact range, which moving a clipped one could not
        // restore. The match is used up, so that two equal cameras find one partner each.
        const Camera* const unmoved = same == former.end() ? nullptr : std::exchange(same->second, nullptr);
        const Area area = unmoved ? Area(unmoved->x, unmoved->y) : move(camera, *controller, board, toTheRight, upwards);
        if (isGone(area)) continue;
        std::tie(camera.x, camera.y) = area;
        cameras.push_back(std::move(camera));
    }
    // These could not be seen here, so nobody can have removed them. They return to their old
    // places, or to the end if the list has become shorter.
    for (size_t i = 0; i < former.size(); ++i)
        if (isGone(former[i].first)) cameras.insert(cameras.begin() + long(std::min(i, cameras.size())), *former[i].second);
    there->parameter.cameraDetails = std::move(cameras);
}

void SizeStep::Load(EditGameController& board)
{
    std::vector<Ref<GlobalSetting>> settings = controller->GlobalSettings();
    for (Ref<GlobalSetting>& setting : settings)
        if (setting->Index() == GlobalSettingIndex::CAMERA) setting = Ref(board.GetGlobalSetting(GlobalSettingIndex::CAMERA));
    board.SetAllowedMove(controller->GetAllowedMove());
    board.SetAuthor(controller->Author());
    board.SetDescription(controller->Description());
    board.SetMissions(controller->Missions());
    board.SetGlobalSettings(settings);
    JsonSerializationManager::Load(*controller, JsonSerializationManager::Save(board));
    changed();
    // Taken after the callback, so that nothing it does to the board counts as an edit.
    prints = PrintsOf(*controller);
}

}
