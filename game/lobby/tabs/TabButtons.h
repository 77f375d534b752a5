/*
 * Declares the buttons of the lobby's bar, one class for each of its five tabs. The base holds the
 * look and the width, and the derived classes mainly name their tab; the shop and team buttons add
 * a step to it. Position and width are left to the bar's layout, so the framework's own updates
 * are emptied.
 */
#pragma once

#include "engine/animation/Tween.h"
#include "engine/interface/Layout.h"
#include "game/lobby/TabTypes.h"
#include "game/Prelude.h"

/// A button of the lobby's tab bar. That of the shown tab is the widest, and has a look of its own.
class CustomTabButton : public Q7NModule::TabButton
{
    DESCRIBE(CustomTabButton, Q7NModule::TabButton, selectedRoot, commonRoot, bgSelect, bgUnSelect)

public:
    // One selected button and four others ask for 200 + 4 * 50 = 400.
    static constexpr float SelectedElementWidth = 200, UnselectedElementWidth = 50; // before the rest of the bar is shared out

    Q7NModule::TabSwiperType GetTabSwiperType() const override { return CustomTabSwiperType::MainScene; }
    bool WillInteractWhenFocus() const override { return false; }
    using TabButton::Initialize;
    void Initialize(int index, Q7NModule::TabSwiper& parent) override;
    void OnClickTab() override;
    void ToggleTabButton(int activeButtonIndex, bool playAnim) override;
    // Taken from the unselected look, whichever of the two looks is active.
    Vector3 GetIconPosition() const { return commonRoot->Position(); }

    // The bar's layout does both.
    void UpdateButtonWidth(int, bool) override {}
    void UpdateButtonPosition(int, bool) override {}

protected:
    // Told to the button at each toggle, selected or not. An override has to call this one, or the
    // look and width stay as they were.
    virtual void OnSelectChange(bool isSelected);
    // A disabled button keeps no tween that would go on arranging the bar.
    void OnDisabled() override { widening.Stop(true); }

private:
    void SetWidth(float width);

    Weak<Node> selectedRoot, commonRoot, bgSelect, bgUnSelect;
    // Found in Initialize; SetWidth cannot work before that.
    Weak<LayoutSize> layoutElement;
    // The swiper that owns the tabs, asked at a click for the one now shown.
    Weak<Q7NModule::TabSwiper> swiper;
    AnimationSlot widening;
};

class TabButtonShop : public CustomTabButton
{
    DESCRIBE(TabButtonShop, CustomTabButton)

public:
    Q7NModule::TabType GetTabType() const override { return CustomTabType::Shop; }
    // Logs a visit on top of the base's work, at selection and not at the click.
    void OnSelectChange(bool isSelected) override;
};

class TabButtonLeaderBoard : public CustomTabButton
{
    DESCRIBE(TabButtonLeaderBoard, CustomTabButton)

public:
    Q7NModule::TabType GetTabType() const override { return CustomTabType::LeaderBoard; }
};

class TabButtonHome : public CustomTabButton
{
    DESCRIBE(TabButtonHome, CustomTabButton)

public:
    Q7NModule::TabType GetTabType() const override { return CustomTabType::Home; }
};

class TabButtonTeam : public CustomTabButton
{
    DESCRIBE(TabButtonTeam, CustomTabButton)

public:
    /// The one that is shown, for the lesson that points at it.
    [[clang::no_destroy]] static inline Weak<TabButtonTeam> TutorialIcon;

    Q7NModule::TabType GetTabType() const override { return CustomTabType::Team; }
    void OnClickTab() override;

protected:
    // The button enabled last takes the place, and OnDisabled gives it up only if it still holds
    // it.
    void OnEnabled() override { TutorialIcon = this; }
    void OnDisabled() override;
};

class TabButtonEvent : public CustomTabButton
{
    DESCRIBE(TabButtonEvent, CustomTabButton)

public:
    Q7NModule::TabType GetTabType() const override { return CustomTabType::Event; }
};
