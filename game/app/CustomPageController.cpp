#include "game/app/CustomPageController.h"

#include "game/Prelude.h"
#include "ui_framework/input_locks/EscapeButtonHandler.h"

using namespace Q7NModule::Thimbrel;

bool CustomPageController::CanLoad(const std::string& pageName)
{
    const Ref<Template> found = Template::Named(pageName);
    return Assertion::Check(found && found->Prototype().Get<PageHandler>(),
                            "PageInstantiateController.LoadPage :: Cannot find " + pageName + " prefab or IPageHandler component!!");
}

Ptr<PageHandler> CustomPageController::LoadPage(const std::string& pageName)
{
    const Ref<Node> copy = Template::Named(pageName)->Make();
    copy->SetName(pageName);
    copy->SetActive(false);
    return copy->Get<PageHandler>();
}

void CustomPageController::TakeOffBackKey(PageHandler& page)
{
    auto& backKey = Q7NModule::Core::EscapeButtonHandler::Instance();
    Assertion::Check(backKey.Count() > 0, "PageInstantiateController.Clear EscapeButtonHandler의 listener가 0개입니다.");
    backKey.RemoveListener(page);
}

void CustomPageController::InvokeOnWillEnter(PageHandler& page, const std::any& param)
{
    Guard([&] { BasePageController::InvokeOnWillEnter(page, param); });
}

void CustomPageController::InvokeOnDidEnter(PageHandler& page, const std::any& param)
{
    Guard([&] { BasePageController::InvokeOnDidEnter(page, param); });
}

void CustomPageController::InvokeOnWillLeave(PageHandler& page)
{
    Guard([&] { BasePageController::InvokeOnWillLeave(page); });
}

void CustomPageController::InvokeOnDidLeave(PageHandler& page)
{
    Guard([&] { BasePageController::InvokeOnDidLeave(page); });
}
