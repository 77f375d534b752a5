#pragma once

#include "game/modes/match3d/editor/Match3DLevelEditorPage.h"
#include "game/modes/match3d/SizeData.h"

namespace Custom
{

/// Where makers find the size of each kind of sweet: in the heap, and in the slots of the tray.
class Match3DSizeEditorPage final : public Page<>, public UnsavedWork
{
    DESCRIBE(Match3DSizeEditorPage, CustomPageHandler, list, preview, rows, Save, GoToMainScene)

public:
    enum class Tab { Play, UI };

    void OnWillEnter() override;
    void GoToMainScene();
    void OnDidLeave() override;
    std::vector<Sample> Samples() const override { return {}; } // it wants a wide window: Match3DEditorTest

    Match3D::AllEntitiesSizeData& Edited() { return data; }
    void Choose(const std::string& kind);
    void ChangeTab(Tab tab);
    bool Save();
    bool Modified() const override { return WriteJson(ToJson(data)) != saved; }

protected:
    void OnUpdate() override;
    Task<bool> SaveChanges() override { co_return Save(); }
    std::string Question() const override { return "The sizes have changed. Do you want to save them?"; }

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
    std::string saved; // and as it was loaded or saved last
    Tab currentType = Tab::Play;
    std::string chosen;
    int nudge = int(Nudge::PosX);
    float delta = 1;
    Vector3 turn; // of the preview, to look at it from all sides
    float previewPlayRatio = 1, previewUIRatio = 1; // of all kinds, as they were when this one was last chosen or given a size
};

}
