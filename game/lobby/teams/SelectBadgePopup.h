#pragma once

#include "engine/interface/Button.h"
#include "game/ui/Popup.h"
#include "ui_framework/pools/Recycler.h"
#include "ui_framework/widgets/TableView.h"

/// One badge of the grid: the template "Band_BadgeSelectButton".
class BadgeSelectButton : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(BadgeSelectButton, Q7NModule::VQPool::Recycler, badge, mark, OnClickBadge)

public:
    void SetBadge(int index, bool isWorn, std::function<void(int)> choose);
    void OnClickBadge() { choose(index); }

private:
    Weak<Image> badge;
    Weak<Node> mark;
    int index = 0;
    std::function<void(int)> choose;
};

/// The badge that the team wears, and all that it can have. It answers with the one that was touched.
class SelectBadgePopup : public Popup<int, std::optional<int>>
{
    DESCRIBE(SelectBadgePopup, BasePopupHandler, tableView, worn)

public:
    static constexpr Vector2 BadgeSize{102.3f, 105.6f};

    void OnWillEnter() override;
    void OnDidLeave() override { tableView->ClearAllCells(); }
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override { return {0, 17}; }

private:
    Weak<Q7NModule::UI::Extensions::TableView> tableView;
    Weak<Image> worn;
};
