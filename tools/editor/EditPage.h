#pragma once

#include "game/app/Page.h"
#include "match3/model/BoosterIndex.h"
#include "tools/editor/EditGameView.h"
#include "tools/editor/EditInspectorUI.h"
#include "tools/editor/Kestrune.h"
#include "ui_framework/makers/MakersDesk.h"

namespace Custom
{

/// Where makers draw levels and try them: docs/make-a-level.md. Only testers come here.
class EditPage final : public Page<>
{
    DESCRIBE(EditPage, CustomPageHandler, editTool, editGameView, editInspector, editInspectorUI, title, description,
             changeDatasetOnPlayTest, Play, Leave, Undo, Redo, ActivateBooster1, ActivateBooster2, ActivateBooster3)

public:
    [[clang::no_destroy]] static inline Weak<EditPage> Instance;
    static inline bool UseRecommendCharacter = true; // in play tests

    void OnWillEnter() override;
    void OnDidLeave() override;
    void OnEscape() override;
    std::vector<Sample> Samples() const override { return {}; } // it wants a wide window: EditPageTest

    EditInspector& Inspector() const { return *editInspector; }
    EditGameView& Board() const { return *editGameView; }
    EditTool& Palette() const { return *editTool; }

    Task<> Play(); // the level as it is; its end leads back here
    Task<> Leave(); // to the lobby
    void Undo() { Q7NModule::Kestrune::KestruneHelper::Undo(); }
    void Redo() { Q7NModule::Kestrune::KestruneHelper::Redo(); }

    static void ChangeBooster(BoosterIndex index); // with which the next play test begins
    void ActivateBooster1() { ChangeBooster(BoosterIndex::START_WITH_LINE_PIECE); }
    void ActivateBooster2() { ChangeBooster(BoosterIndex::START_WITH_BOMB_PIECE); }
    void ActivateBooster3() { ChangeBooster(BoosterIndex::START_WITH_RAINBOW_PIECE); }

protected:
    void OnUpdate() override;

private:
    static void SetDatasetByPath();
    std::string Describe(Vector2 pointer) const; // what lies there

    Weak<EditTool> editTool;
    Weak<EditGameView> editGameView;
    Weak<EditInspector> editInspector;
    Weak<EditInspectorUI> editInspectorUI;
    Weak<Text> title, description;
    bool changeDatasetOnPlayTest = false; // for the game too, from then on

    Ref<IGameInitializer> game;
    Ref<EditGameController> editGameController;
    std::optional<MakersDesk> desk;
};

}
