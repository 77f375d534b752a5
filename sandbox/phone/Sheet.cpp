/*
 * Shows sheets one above the other and gives each caller its answer. Show waits for its turn
 * unless the sheet is an app, opens a view, puts it on the stack of open sheets, waits for the
 * answer and takes the view away again. While that stack holds anything, the keys are captured and
 * the scenes have no focus; the window counts as covered only while an app is among the open ones.
 */
#include "sandbox/phone/Sheet.h"

#include "engine/drawing/Window.h"
#include "engine/input/Input.h"
#include "engine/interface/InputField.h"
#include "engine/scene/Scene.h"
#include "sandbox/phone/SheetView.h"

#include <list>

namespace Sandbox
{

using namespace Engine;

namespace
{

[[clang::no_destroy]] std::vector<Weak<SheetView>> openSheets; // the last one is in front
// Points at sheets in the coroutines that wait, in the order they came.
std::list<const Sheet*> waitingSheets;

bool IsAnotherAppOpen()
{
    return std::ranges::any_of(openSheets, [](const auto& view) { return view && view->Content().style == Sheet::Style::App; });
}

void TakeKeys()
{
    const Ref<SheetView> front(openSheets.back().IfAlive());
    if (!front) return;
    if (InputField* field = front->GetNode().GetBelow<InputField>()) field->TakeKeys();
    if (Input::WentUp(Key::Escape)) front->Dismiss();
}

Task<> WaitForTurn(const Sheet* sheet)
{
    // Leaves the queue however the wait ends. A pointer left at the front would block each later
    // dialog.
    struct Queued
    {
        const Sheet* sheet;
        ~Queued() { waitingSheets.remove(sheet); }
    } const queued{waitingSheets.emplace_back(sheet)};
    co_await Frame.Until([sheet] { return openSheets.empty() && waitingSheets.front() == sheet; });
}

void BringToFront(SheetView& view)
{
    // Asked before the view is added: only the first sheet takes the focus away, and only the last
    // to go gives it back.
    const bool hadFocus = openSheets.empty();
    openSheets.emplace_back(&view);
    Input::Capture(TakeKeys);
    if (hadFocus) Scenes::Focus(false);
    Window::SetCovered(IsAnotherAppOpen());
}

void TakeAway(SheetView& view)
{
    // Comes first, so that the checks below see just the sheets that remain. Views that have died
    // in the meantime go too.
    std::erase_if(openSheets, [&](const auto& open) { return !open || open.IfAlive() == &view; });
    if (view.HasNode())
    {
        view.GetNode().SetActive(false);
        view.GetNode().Destroy();
    }
    if (openSheets.empty()) Input::Capture(nullptr);
    Window::SetCovered(IsAnotherAppOpen());
    if (openSheets.empty()) Scenes::Focus(true);
}

}

Task<Sheet::Answer> Sheet::Show(Sheet sheet)
{
    if (sheet.style == Style::App) co_await Frame.Next();
    else co_await WaitForTurn(&sheet).OrThrow();
    // Moved only after the wait, during which the queue points at this very object.
    const Ref<SheetView> view = SheetView::Open(std::move(sheet), int(openSheets.size()));
    BringToFront(*view);

    // A wait on the clock ends with the program.
    const Task<Answer> answer = view->WhenAnswered();
    co_await Frame.Until([answer] { return answer.IsDone(); });
    TakeAway(*view);
    co_return co_await answer;
}

void Sheet::Close(Answer answer)
{
    if (!openSheets.empty() && openSheets.back()) openSheets.back()->Close(answer);
}

const Sheet* Sheet::Front() { return openSheets.empty() || !openSheets.back() ? nullptr : &openSheets.back()->Content(); }

}
