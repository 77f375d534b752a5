#pragma once

#include "engine/core/Describe.h"

#include <any>
#include <functional>
#include <tuple>

/// What editors take back and do again, and what they copy. It knows nothing of boards: the editor at hand supplies the steps.
namespace Q7NModule::Kestrune
{

class ICommand : public Engine::Object
{
public:
    virtual void Redo() = 0; // the first time too
    virtual void Undo() = 0;
};

/// A step made of two actions, either of which may be absent. What the second one needs is kept from the beginning:
///     New<Command<int>>([&] { size = 5; }, [&](int former) { size = former; }, size)
template <class... Kept> class Command final : public ICommand
{
public:
    Command(std::function<void()> redo, std::function<void(Kept...)> undo, Kept... kept)
        : redo(std::move(redo)), undo(std::move(undo)), kept(std::move(kept)...)
    {}

    void Redo() override
    {
        if (redo) redo();
    }
    void Undo() override
    {
        if (undo) std::apply(undo, kept);
    }

private:
    const std::function<void()> redo;
    const std::function<void(Kept...)> undo;
    const std::tuple<Kept...> kept;
};

/// The steps of the editor that is open. A step that fails when it is taken back or done again leaves the history.
class KestruneHelper
{
    DESCRIBE(KestruneHelper, void, Undo, Redo)

public:
    static void Do(Engine::Ref<ICommand> command);
    static bool IsLast(const ICommand& command) { return !DoStack.empty() && DoStack.back().Get() == &command; }
    static void Undo();
    static void Redo(); // on top of what was done since
    static void Reset();

private:
    [[clang::no_destroy]] static inline std::vector<Engine::Ref<ICommand>> DoStack, UndoStack;
};

/// One thing that was copied. Only who has registered knows what it is.
class CopyAndPasteHelper
{
    DESCRIBE(CopyAndPasteHelper, void, Copy, Paste)

public:
    static void Register(std::function<std::any()> copy, std::function<void(const std::any&)> paste);
    static void Copy(); // or forgets what was copied, when there is nothing to copy now
    static void Paste();
    static bool HasCopied() { return copied.has_value(); }
    static const std::any& Clipboard() { return copied; }
    static void RemoveClipboard() { copied.reset(); }
    static void Reset();

private:
    [[clang::no_destroy]] static inline std::any copied;
    [[clang::no_destroy]] static inline std::function<std::any()> copy;
    [[clang::no_destroy]] static inline std::function<void(const std::any&)> paste;
};

}
