/*
 * Builds the lobby's side icons, puts them into their columns and holds each column to limitCount.
 * RedrawAllAsync lifts the earlier verdicts and starts the icons' redraws; the base redraw shows
 * an icon a frame later and calls ArrangeIcons, which orders the shown icons, hides the overflow
 * and then settles the size. The static operations reach the live instance through Controller,
 * which OnEnabled sets and OnDisabled clears.
 */
#include "game/lobby/side_bar/SideBarController.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Camera.h"
#include "game/data/RegularEventInvoker.h"
#include "game/lobby/Lobby.h"
#include "game/Prelude.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "ui_framework/input_locks/ScreenLock.h"

REGISTER(SideBarController)

void SideBarController::OnCreated()
{
    for (const std::string& name : Icons.Answers())
    {
        const Ptr<SideBarIcon> icon = MakeLobbyPart<SideBarIcon>(name, GetNode());
        if (!icon) continue;
        // An icon whose type has no entry in countLimitInfos stays where MakeLobbyPart has put it.
        const auto column = std::ranges::find(countLimitInfos, icon->IconType(), &CountLimitInfo::targetType);
        if (column != countLimitInfos.end()) icon->GetNode().SetParent(&column->layoutGroup->GetNode(), false);
    }
}

void SideBarController::OnEnabled()
{
    Controller = this;
    RegularEventInvoker::Worker::OnDayChanged.Add(*this, RedrawAll);
}

void SideBarController::OnDisabled()
{
    RegularEventInvoker::Worker::RemoveEvent(*this);
    // Another controller may have been enabled before this one went, and its entry must stand.
    if (Controller.IfAlive() == this) Controller = nullptr;
    sideBarIcons.clear();
}

const std::vector<Weak<SideBarIcon>>& SideBarController::SideBarIcons()
{
    // Collected at the first call and kept until OnDisabled, so an icon added in between is not
    // seen. An empty result is not kept: the next call searches again.
    if (sideBarIcons.empty())
        for (SideBarIcon* icon : GetNode().GetAllBelow<SideBarIcon>(true)) sideBarIcons.emplace_back(icon);
    return sideBarIcons;
}

void SideBarController::Initialize()
{
    if (!Controller) return;
    for (const Weak<SideBarIcon>& icon : Controller->SideBarIcons()) Guard([&] { icon->Initialize(); });
}

void SideBarController::OnDidEnterTask()
{
    for (const Weak<SideBarIcon>& icon : SideBarIcons()) Guard([&] { icon->OnDidEnterTask(); });
}

Task<> SideBarController::RedrawAllAsync()
{
    std::vector<Task<>> redraws;
    if (Controller && Assertion::Check(!Controller->SideBarIcons().empty(), "(RedrawAllIconAsync) SideBarIcons is null or empty!"))
        for (const Weak<SideBarIcon>& icon : Controller->SideBarIcons())
            Guard([&]
            {
                // Must come before RedrawAsync, which hides a marked icon at once and would keep
                // it out of the contest for a place.
                icon->disableForced = false;
                // Before any is shown, or one of them would give way to an icon that is about to go, and its place stay empty.
                if (!icon->CanShow() && !icon->CanShowLockIcon()) icon->GetNode().SetActive(false);
                redraws.push_back(icon->RedrawAsync());
            });
    return All(std::move(redraws));
}

std::vector<SideBarIcon*> SideBarController::ShownIcons(SideBarIcon::Type column)
{
    std::vector<SideBarIcon*> shown;
    for (const Weak<SideBarIcon>& icon : SideBarIcons())
        if (icon && icon->IconType() == column && icon->GetNode().IsActiveSelf()) shown.push_back(icon.IfAlive());
    return shown;
}

void SideBarController::ArrangeIcons()
{
    for (const CountLimitInfo& column : countLimitInfos)
    {
        // A multimap lets icons share an Order and keeps such equals as they were inserted, which
        // is their sequence in SideBarIcons.
        std::multimap<SideBarIcon::Order, SideBarIcon*> ordered;
        for (SideBarIcon* icon : ShownIcons(column.targetType)) ordered.emplace(Guard([&] { return icon->GetOrder(); }), icon);
        size_t place = 0;
        for (const auto& [order, icon] : ordered)
        {
            icon->GetNode().SetSiblingIndex(int(place));
            // With a limit of 6, places 0 to 5 stay. The seventh icon, at place 6, is hidden and
            // marked, so that its own redraw does not bring it back.
            if (place++ < limitCount) continue;
            icon->GetNode().SetActive(false);
            icon->disableForced = true;
        }
    }
    // Comes last, as it counts the icons that are still shown.
    SetIconsSize();
}

/// A full column needs a screen that is twice as high as wide, or else smaller icons.
void SideBarController::SetIconsSize()
{
    // 1080 by 2160 is just high enough and changes nothing; at 1080 by 1920 the height falls short
    // of 2160, and the columns are counted.
    if (Screen::Size().y >= 2 * Screen::Size().x) return;
    const std::array columns{ShownIcons(SideBarIcon::Type::Left), ShownIcons(SideBarIcon::Type::Right)};
    // One full column makes both compact, so that the two sides match. Equality is enough, since
    // ArrangeIcons has already cut them to the limit.
    const bool isCompact = columns[0].size() == limitCount || columns[1].size() == limitCount;
    for (const CountLimitInfo& column : countLimitInfos) column.SetSize(isCompact);
    for (const auto& icons : columns)
        for (SideBarIcon* icon : icons) icon->GetNode().SetScale(isCompact ? 0.9f : 1);
}

void SideBarController::CountLimitInfo::SetSize(bool isCompact) const
{
    // The left column stands at x 5, or at -5 when compact, nearer its edge; the right one has the
    // signs turned.
    const float inwards = targetType == SideBarIcon::Type::Left ? 5 : -5;
    layoutGroup->GetNode().SetAnchoredPosition(isCompact ? Vector3(-inwards, 10, 0) : Vector3(inwards, 0, 0));
    layoutGroup->SetSpacing(isCompact ? -5 : 5);
    layoutGroup->Arrange();
}

Task<bool> SideBarController::PointAt(std::function<Ptr<SideBarIcon>()> find, std::string triggerKey, bool allowedToTouchOtherPlace)
{
    constexpr double turningSeconds = 0.5;
    if (!Lobby::Instance) co_return false;
    if (Lobby::Instance->CurrentTabType() != CustomTabType::Home)
    {
        // Held while the tab turns and released at the end of this block, before the tutorial step
        // that needs the player's tap.
        const Q7NModule::Core::ScreenMultiLock lock;
        Lobby::Instance->GoToHome();
        co_await Frame.Delay(turningSeconds);
    }
    co_await RedrawAllAsync();
    // Looked up after the redraw, when a newly opened icon has been shown and one without room
    // hidden.
    const Ptr<SideBarIcon> icon = find();
    if (!icon || !icon->GetNode().IsActive()) co_return false;

    UITutorial::Step step;
    step.showCurtain = step.enableTouchOnMask = true;
    step.showOnMask = &icon->GetNode();
    step.fingerPosition = icon->GetNode().Position();
    step.triggerKey = triggerKey;
    step.allowedToTouchOtherPlace = allowedToTouchOtherPlace;
    co_await PopupUtility::ShowAsync<UITutorial::UITutorialPopup>({step});
    co_return true;
}
