/*
 * Keeps one history and one clipboard for the whole program. Do and Redo leave a step on DoStack
 * and Undo moves it to UndoStack, so what was undone last is done again first.
 */
#include "tools/editor/Kestrune.h"

#include "engine/input/Input.h"

namespace Q7NModule::Kestrune
{

using namespace Engine;

REGISTER(KestruneHelper, {"HotKey", "Undo", "LeftCommand+Z: Undo"}, {"HotKey", "Redo", "LeftCommand+LeftShift+Z: Redo"})
REGISTER(CopyAndPasteHelper, {"HotKey", "Copy", "LeftCommand+C: Copy"}, {"HotKey", "Paste", "LeftCommand+V: Paste"})

static Ref<ICommand> Take(std::vector<Ref<ICommand>>& stack)
{
    Ref<ICommand> command = std::move(stack.back());
    stack.pop_back();
    return command;
}

void KestruneHelper::Do(Ref<ICommand> command)
{
    // Stored before it runs, so IsLast already holds for the step during its first Redo.
    DoStack.push_back(command);
    command->Redo();
}

void KestruneHelper::Undo()
{
    // The keys for Redo contain those for Undo, so with the left shift held this must do nothing.
    if (Input::IsDown(Key::LeftShift) || DoStack.empty()) return;
    const Ref<ICommand> command = Take(DoStack);
    command->Undo();
    UndoStack.push_back(command);
}

void KestruneHelper::Redo()
{
    if (UndoStack.empty()) return;
    const Ref<ICommand> command = Take(UndoStack);
    command->Redo();
    DoStack.push_back(command);
}

void KestruneHelper::Reset()
{
    DoStack.clear();
    UndoStack.clear();
}

void CopyAndPasteHelper::Register(std::function<std::any()> newCopy, std::function<void(const std::any&)> newPaste)
{
    copy = std::move(newCopy);
    paste = std::move(newPaste);
}

void CopyAndPasteHelper::Copy() { copied = copy ? copy() : std::any(); }

void CopyAndPasteHelper::Paste()
{
    // Given a copy, so the function may change the clipboard while it reads.
    if (paste) paste(std::any(copied));
}

void CopyAndPasteHelper::Reset()
{
    RemoveClipboard();
    Register({}, {});
}

}
