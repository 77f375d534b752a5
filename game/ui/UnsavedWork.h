#pragma once

#include "game/Prelude.h"

namespace Custom
{

/// An editor, of whose changes only the screen knows until they are saved. An Object too.
/// Whoever replaces its level asks MayLeave, and whoever leads to another page goes by Leave, which asks. Changes that the maker does not
/// want to save stay changes until they are gone: who is still there is asked again.
class UnsavedWork
{
public:
    /// What becomes of the changes.
    enum class Changes { Kept, Dropped, Saved }; // Kept: he stays, or they would be lost. Saved: or there were none

    virtual bool Modified() const = 0;
    Task<Changes> CheckModified();
    Task<bool> MayLeave() { co_return co_await CheckModified() != Changes::Kept; }

    /// Asks the editor at hand, if there is one, and goes that way unless he stays. Nobody asks a second time on the way.
    static Task<> Leave(std::function<Task<>()> way);

    static bool HoldsClose(); // for Window. While he is being asked, another close does nothing

protected:
    ~UnsavedWork() = default;
    virtual Task<bool> SaveChanges() = 0; // true when they are on the disk. It tells him why not
    virtual std::string Question() const; // of a level, unless it says something else

    // while the editor is on the screen
    void BeginWork() { atHand = this; }
    void EndWork();

private:
    static Task<> AskBeforeTheEnd(Ref<UnsavedWork> work);

    bool isBeingLeft = false;
    [[clang::no_destroy]] static inline Weak<UnsavedWork> atHand;
    static inline int questionCount = 0;
    static inline bool isEnding = false; // he has closed the window, and is being asked
};

}
