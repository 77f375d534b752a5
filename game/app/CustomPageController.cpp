#include "game/app/CustomPageController.h"

#include "ui_framework/input_locks/ScreenLock.h"

using namespace Engine;

REGISTER(CustomPageHandler)
using namespace Q7NModule::Thimbrel;

void CustomPageController::Refresh(std::any param) { RefreshAsync(std::move(param)).Start(); }

Task<> CustomPageController::RefreshAsync(std::any param)
{
    const Ref<PageHandler> page(CurrentPage());
    if (!page) co_return;
    const Q7NModule::Core::ScreenLock lock;
    page->OnWillLeave();
    page->OnDidLeave();
    page->OnWillEnter(param);
    if (auto* initializing = dynamic_cast<IAsyncInitializeOnEnter*>(page.Get())) co_await initializing->OnWillEnterAsync();
    page->OnDidEnter(param);
}
