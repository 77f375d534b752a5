#include "game/ui/BasePopupHandler.h"

#include "engine/animation/Tween.h"
#include "engine/drawing/SortingGroup.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/SimpleSound.h"
#include "game/ui/PopupUtility.h"
#include "game/ui/UIBlocker.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Engine;

REGISTER(BasePopupHandler)

bool BasePopupHandler::DidShowToday(std::string_view popupName) { return PlayerPrefsHelper::GetDidToday(GetShowCheckKey(popupName)); }
bool BasePopupHandler::DidShowThisWeek(std::string_view popupName) { return PlayerPrefsHelper::GetDidThisWeek(GetShowCheckKey(popupName)); }
bool BasePopupHandler::HaveEverSeen(std::string_view popupName) { return PlayerPrefsHelper::GetBool(GetLifetimeShowCheckKey(popupName)); }
void BasePopupHandler::SetHaveEverSeen(std::string_view popupName, bool value)
{
    PlayerPrefsHelper::SetBool(GetLifetimeShowCheckKey(popupName), value);
}

Canvas& BasePopupHandler::Canvas() const
{
    auto* canvas = GetNode().Get<Engine::Canvas>();
    if (!canvas) throw NullReference("Canvas Is Null!! ");
    return *canvas;
}

void BasePopupHandler::OnWillEnter(const std::any&)
{
    SimpleSound::Play("popup");
    Initialize();
}

void BasePopupHandler::Initialize()
{
    // a step that fails does not keep the next popup from its place above this one
    const int order = PopupUtility::CurrentSortingOrder();
    if (AutoSetSortingOrder())
    {
        Guard([&] { Canvas().SetSorting(SortingLayer::Front, order); });
        if (auto* group = GetNode().Get<SortingGroup>()) group->SetSortingOrder(order + CanvasAndSortingGroupDifference);
    }
    if (UseBlocker())
        Guard([&]
        {
            UIBlocker::Setup(Id(), [self = Weak<BasePopupHandler>(this)]
            {
                if (self) self->OnClickOutside();
            }, Canvas().GetSortingLayer(), Canvas().SortingOrder() - 1, true);
        });
    if (AutoSetSortingOrder()) PopupUtility::IncreaseSortingOrder();
}

void BasePopupHandler::OnDidEnter(const std::any&)
{
    PlayerPrefsHelper::SetDidToday(GetShowCheckKey(GetName()), true);
    SetHaveEverSeen(GetName(), true);
}

void BasePopupHandler::OnWillLeave() { Tweens::Kill(CommonTweenKey()); }

void BasePopupHandler::OnDidLeave()
{
    SimpleSound::Play("popup");
    Release();
}

void BasePopupHandler::Release()
{
    if (AutoSetSortingOrder()) PopupUtility::DecreaseSortingOrder();
    if (UseBlocker()) UIBlocker::Hide(Id());
}

bool BasePopupHandler::CanEscape() const
{
    using namespace Q7NModule::Core;
    return !ScreenLock::IsLock() && !ScreenMultiLock::IsLock() && PopupUtility::CurrentPopup().Get() == this;
}

void BasePopupHandler::OnClickOutside()
{
    if (HandleClickOutside() && CanEscape()) PopupUtility::Close();
}
void BasePopupHandler::HandleEscapeKey()
{
    if (CanEscape()) PopupUtility::Close();
}

void BasePopupHandler::OnClickClose()
{
    SimpleSound::Play("button_click");
    PopupUtility::CloseByName(GetName());
}
