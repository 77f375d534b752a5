#pragma once

#include "engine/drawing/Mesh.h"
#include "engine/interface/Button.h"
#include "engine/text/Text.h"
#include "game/app/Page.h"
#include "game/modes/match3d/editor/EditorController.h"
#include "game/ui/UnsavedWork.h"
#include "ui_framework/makers/MakersDesk.h"
#include "ui_framework/makers/PanelRows.h"

namespace Custom
{

/// A kind of sweet in a list of an editor: as its mesh, or as the picture that players see among the goals.
class SweetPreview final : public Component, public IPointerClick
{
    DESCRIBE(SweetPreview, Component, model, icon, nameText, mark, slot)

public:
    static constexpr const char* ModelLayer = "EditorSweet"; // for the mesh scene around it

    void Init(const std::string& kind, float modelSize); // as wide or high as this
    const std::string& Kind() const { return kind; }
    MeshRenderer& Model() const { return *model->Get<MeshRenderer>(); }
    void ShowModel(bool isShown);
    void SetMark(bool isShown) { mark->SetActive(isShown); }
    void ShowSlot(bool isShown) { slot->SetActive(isShown); }

    static constexpr int RightButton = -2, MiddleButton = -3;
    Event<int> Clicked; // with which button
    void OnPointerClick(PointerEvent& event) override { Clicked(event.id); }

private:
    Weak<Node> model, mark;
    Weak<Node> slot; // of the tray, behind the model; only where sizes are edited
    Weak<Image> icon;
    Weak<Text> nameText;
    std::string kind;
};

/// Where makers pack the boxes of the 3D mode. What they save counts on their machine: the level's file can then be taken over into
/// assets/sweets/.
class Match3DLevelEditorPage final : public Page<std::optional<int>>, public UnsavedWork
{
    DESCRIBE(Match3DLevelEditorPage, CustomPageHandler, catalogue, box, goals, goalTotals, rows, Save, SaveAndPlay, Left, Right,
             GoToMainScene)

public:
    void OnWillEnter() override;
    void OnEscape() override { GoToMainScene(); }
    void GoToMainScene();
    void OnDidLeave() override;
    std::vector<Sample> Samples() const override { return {}; } // it wants a wide window: Match3DEditorTest

    Match3D::EditorController& Controller() { return controller; }
    bool Modified() const override { return controller.IsModified(); }

    // ---- hot keys
    bool Save(); // only what can be won
    void SaveAndPlay();
    Task<> Left() { return GoTo(controller.LevelIndex() - 1); }
    Task<> Right() { return GoTo(controller.LevelIndex() + 1); }
    Task<> NewLevel();

protected:
    void OnUpdate() override;
    Task<bool> SaveChanges() override { co_return Save(); }

private:
    bool Load(int index); // or the nearest that there is. Tells of a damaged file, and stays where it is
    Task<> GoTo(int index);
    Task<> GoToAnotherDataset(std::string postfix);
    void ShowCatalogue();
    void ShowBox();
    void ShowGoals();
    void ShowRows();
    void OnClickCatalogue(const std::string& kind, int button);

    Weak<Node> catalogue, box, goals;
    Weak<Text> goalTotals;
    Weak<Q7NModule::Fennix::PanelRows> rows;
    std::optional<MakersDesk> desk;
    Match3D::EditorController controller;
    std::string shownBox, search;
    bool showsModels = true, showsGoalModels = true; // in the catalogue, and among the goals; or else players' pictures
    std::map<std::string, double> clickTime; // of the last click on each kind in the catalogue
};

}
