#include "game/ui/UnsavedWork.h"

#include "engine/core/Program.h"
#include "engine/drawing/Window.h"
#include "engine/interface/InputField.h"
#include "game/ui/MessageBoxPopup.h"
#include "game/ui/PopupUtility.h"
#include "ui_framework/makers/FennixManager.h"

namespace Custom
{

std::string UnsavedWork::Question() const
{
    return "레벨이 변경되었습니다. 저장하시겠습니까?\nThe level has changed. Do you want to save it?";
}

void UnsavedWork::EndWork()
{
    if (atHand.IfAlive() == this) atHand = nullptr;
}

/// What he writes and what a popup edits count too, though the editor has not heard of them yet. A question that is still open ends without
/// an answer.
auto UnsavedWork::CheckModified() -> Task<Changes>
{
    InputField::UnfocusAny();
    const int number = ++questionCount;
    if (!PopupUtility::IsNoPopup())
    {
        PopupUtility::CloseAll();
        co_await PopupUtility::WaitForPopupsToCloseAsync();
        co_await Frame.Next();
        if (number != questionCount) co_return Changes::Kept; // there is a later one
    }
    if (!Modified()) co_return Changes::Saved;
    if (isBeingLeft) co_return Changes::Dropped; // he has answered
    Q7NModule::Fennix::FennixManager::CloseFennix(); // it would lie over the question
    const std::optional<bool> saves = co_await PopupUtility::ShowAsync<MessageBoxPopup>({"MODIFIED", Question(), "YES", "NO"});
    if (!saves) co_return Changes::Kept;
    if (!*saves) co_return Changes::Dropped;
    co_return co_await SaveChanges() ? Changes::Saved : Changes::Kept;
}

Task<> UnsavedWork::Leave(std::function<Task<>()> way)
{
    const Weak<UnsavedWork> work = atHand;
    if (work && !work->isBeingLeft && !co_await work->MayLeave()) co_return;
    if (work) work->isBeingLeft = true;
    co_await way();
    if (work) work->isBeingLeft = false; // it has led nowhere
}

// ---- the window is closed

bool UnsavedWork::HoldsClose()
{
    if (!atHand) return false;
    if (!std::exchange(isEnding, true)) AskBeforeTheEnd(Ref(atHand.IfAlive())).Start();
    return true;
}

Task<> UnsavedWork::AskBeforeTheEnd(Ref<UnsavedWork> work)
{
    co_await Frame.Next(FramePhase::Late); // what he did just before the close has not reached the editor yet
    if (co_await work->MayLeave()) Program::Quit();
    isEnding = false;
}

static const AtStart asksWhoClosesTheWindow(StartStage::CodeLoaded, [] { Window::HoldsClose = &UnsavedWork::HoldsClose; });

}
