#pragma once

#include "game/app/Page.h"
#include "match3/model/BoosterIndex.h"
#include "tools/editor/EditView.h"
#include "ui_framework/makers/MakersDesk.h"

namespace Custom
{

/// Where makers draw levels and try them: docs/make-a-level.md. Only testers come here.
class EditPage final : public Page<>, public IEditViewInitializer
{
    DESCRIBE(EditPage, CustomPageHandler, editView, changeDatasetOnPlayTest, Leave, ActivateBooster1, ActivateBooster2, ActivateBooster3)

public:
    [[clang::no_destroy]] static inline Weak<EditPage> Instance;
    static inline bool UseRecommendCharacter = true; // in play tests

    void OnWillEnter() override;
    void OnDidLeave() override;
    void OnEscape() override { editView->OnEscape(); }
    std::vector<Sample> Samples() const override { return {}; } // it wants a wide window: EditPageTest

    EditInspector& Inspector() const { return editView->Inspector(); }
    EditGameView& Board() const { return editView->Board(); }
    EditTool& Palette() const { return editView->Palette(); }

    Ref<IGameInitializer> GameInitializer() override;
    Ref<ILevelInitializer> LevelInitializer() override;
    void OnInitialize(EditView& view) override;
    void Play(EditView& view) override; // its end leads back here

    void Leave(); // to the lobby

    static void ChangeBooster(BoosterIndex index); // with which the next play test begins
    void ActivateBooster1() { ChangeBooster(BoosterIndex::START_WITH_LINE_PIECE); }
    void ActivateBooster2() { ChangeBooster(BoosterIndex::START_WITH_BOMB_PIECE); }
    void ActivateBooster3() { ChangeBooster(BoosterIndex::START_WITH_RAINBOW_PIECE); }

protected:
    void OnUpdate() override;

private:
    static void SetDatasetByPath();

    /// Of the level that is tried out: it opens again when he comes back. Else he begins with the levels of the game's data set.
    [[clang::no_destroy]] static inline std::optional<std::string> CachedSavePath;

    Weak<EditView> editView;
    bool changeDatasetOnPlayTest = false; // for the game too, from then on
    std::optional<MakersDesk> desk;
};

}
