/*
 * Declares the lobby tab that lists the story's episodes in a table. The table asks it for cells
 * through private callbacks, and the two click handlers move the table to its first or last cell.
 */
#pragma once

#include "engine/animation/Tween.h"
#include "game/Prelude.h"
#include "ui_framework/widgets/TableView.h"
#include "ui_framework/widgets/TabSwiper.h"

/// The episodes' cards, the first at the bottom. While the player scrolls, two buttons offer the ends of the list.
class TabHeroStory : public Q7NModule::Tab
{
    DESCRIBE(TabHeroStory, Q7NModule::Tab, tableView, topButton, bottomButton, OnClickTop, OnClickBottom)

public:
    Q7NModule::TabType GetTabType() const override { return Q7NModule::TabType(0, "HeroStory"); }
    void Initialize(Q7NModule::TabSwiper& parent) override;
    void UnInitialize() override;
    void OnWillLoad() override;
    void OnDidUnload() override;

    // The last cell is the closing card, one beyond the episodes, and it lies at the top because
    // the list starts at the bottom.
    void OnClickTop() { tableView->FocusItem(TableViewOnGetTotalCellItemCount() - 1, 0, 0.5f); }
    void OnClickBottom() { tableView->FocusItem(0, 0, 0.5f); }

private:
    static int TableViewOnGetTotalCellItemCount();
    Ptr<Node> TableViewOnGetCellItem(int index);
    void MoveToCurrent();
    void UpdateButtonActivation();
    void HideButtons();

    Weak<Q7NModule::UI::Extensions::TableView> tableView;
    Weak<Node> topButton, bottomButton;
    // The pending call of HideButtons, set by scrolling and stopped in UnInitialize.
    AnimationSlot inactiveTopBottomAction;
};
