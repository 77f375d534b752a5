#pragma once

#include "engine/interface/Button.h"
#include "game/ui/Popup.h"
#include "match3/blockers/CollectColorPiece.h"
#include "match3/matching/Creator.h"
#include "match3/view/ViewFactory.h"
#include "ui_framework/makers/PanelRows.h"

namespace Custom
{

struct GoalChoice
{
    std::string title;
    int chosen = 0; // by its place among the game's missions; 0 for none, -1 for one that is not among them
};

/// Everything that can be a goal, as players see it. A headline can be picked too: it is a goal that wants nothing.
class GoalPopup final : public Popup<GoalChoice, std::optional<int>>
{
    DESCRIBE(GoalPopup, BasePopupHandler, title, panel, goals)

public:
    void OnWillEnter() override;
    void OnDidLeave() override { pictures.clear(); }
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override { return {GoalChoice{"Goal 1", 3}}; }

    static std::string NameOf(const Mission& mission); // "waffle"

private:
    Weak<Text> title;
    Weak<Node> panel, goals;
    std::vector<std::unique_ptr<View::PassingView>> pictures;
};

/// Says something short about a level: a title, and from the last dash on the rest.
class EditPreviewPopup final : public Popup<std::string, std::optional<bool>>
{
    DESCRIBE(EditPreviewPopup, BasePopupHandler, title, layout, OnClickOk)

public:
    void OnWillEnter() override;
    bool UseBlocker() const override { return false; }
    bool AutoSetSortingOrder() const override { return false; }
    void OnClickOk() { Close(true); }
    std::vector<Sample> Samples() const override { return {std::string("Level 12-Board")}; }

private:
    Weak<Text> title, layout;
};

/// Brings a popup's panel to the pointer, with its upper left corner there as far as the screen has room.
void UpdatePopupPositionToMousePosition(const Node& popup);

/// Which colours such a piece wants, one for each hit. The piece itself is changed, at once.
class CollectColorPopup final : public Popup<Ref<CollectColorPiece>, bool>
{
    DESCRIBE(CollectColorPopup, BasePopupHandler, rows)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;

protected:
    void OnUpdate() override;

private:
    std::vector<int>& Wanted() const { return *Param()->parameter.colorIndices; }
    void Draw();

    Weak<Q7NModule::Fennix::PanelRows> rows;
    size_t shown = 0; // colours
};

/// "pudding, 싱커 (푸딩)"
std::string NameForMakers(const CreatorDetail& detail);

/// What a creator makes beside the ordinary pieces. The creator itself is changed, at once.
class CreatorSelectionPopup final : public Popup<Ref<Creator>, bool>
{
    DESCRIBE(CreatorSelectionPopup, BasePopupHandler, rows)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;

private:
    Weak<Q7NModule::Fennix::PanelRows> rows;
};

}
