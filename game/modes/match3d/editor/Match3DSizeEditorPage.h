#pragma once

#include "game/modes/match3d/editor/Match3DLevelEditorPage.h"
#include "game/modes/match3d/SizeData.h"

namespace Custom
{

/// Where makers find the size of each kind of sweet: in the heap, and in the slots of the tray. What is not saved is dropped.
class Match3DSizeEditorPage final : public Page<>
{
    DESCRIBE(Match3DSizeEditorPage, CustomPageHandler, list, preview, rows, Save, GoToMainScene)

public:
    enum class Tab { Play, UI };

    void OnWillEnter() override;
    void GoToMainScene();
    void OnDidLeave() override { desk.reset(); }
    std::vector<Sample> Samples() const override { return {}; } // it wants a wide window: Match3DEditorTest

    Match3D::AllEntitiesSizeData& Edited() { return data; }
    void Choose(const std::string& kind);
    void ChangeTab(Tab tab);
    void Save();

protected:
    void OnUpdate() override;

private:
    /// What the arrow keys change while they are held: the first three with left and right, the others with up and down.
    enum class Nudge { PosX, RotationY, RotationZ, Size, PosY, RotationX };

    void ShowRows();
    void Draw(SweetPreview& shown) const;
    float* Nudged();
    void CheckArrows();
    void OnClickArrow(float way); // -1 or 1

    Weak<Node> list;
    Weak<SweetPreview> preview;
    Weak<Q7NModule::Fennix::PanelRows> rows;
    std::optional<MakersDesk> desk;

    Match3D::AllEntitiesSizeData data; // as it would be saved
    Tab currentType = Tab::Play;
    std::string chosen;
    int nudge = int(Nudge::PosX);
    float delta = 1;
    Vector3 turn; // of the preview, to look at it from all sides
    float previewPlayRatio = 1, previewUIRatio = 1; // of all kinds, as they were when this one was last chosen or given a size
};

}
