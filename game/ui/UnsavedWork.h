#pragma once

#include "game/Prelude.h"

namespace Custom
{

/// An editor, of whose changes only the screen knows until they are saved. It asks with CheckModified before it lets go of them. Whoever
/// leaves its page, by whatever way, is asked by itself, and so is who closes the window; a second close ends the program at once. An
/// Object too.
class UnsavedWork
{
public:
    /// What becomes of the changes.
    enum class Changes { Saved, Dropped, Kept }; // Saved: or there were none. Kept: he stays, or they would be lost

    virtual bool Modified() const = 0;
    Task<Changes> CheckModified();
    Task<bool> MayLeave() { co_return co_await CheckModified() != Changes::Kept; }

    static bool HoldsPage() { return atHand && atHand->Modified(); }
    /// For who leads to another page: false when he is to stay. Nobody asks again about changes that he lets go of.
    static Task<bool> LetGo();

    static bool HoldsClose(); // for Window

protected:
    ~UnsavedWork() = default;
    virtual Task<bool> SaveChanges() = 0; // true when they are on the disk. It tells him why not
    virtual void ForgetChanges() = 0; // what there is now counts as unchanged
    virtual std::string Question() const; // of a level, unless it says something else

    // while the editor is on the screen
    void BeginWork() { atHand = this; }
    void EndWork();

private:
    static Task<> AskBeforeTheEnd(Ref<UnsavedWork> work);

    [[clang::no_destroy]] static inline Weak<UnsavedWork> atHand;
    static inline bool isEnding = false; // he has closed the window, and is being asked
};

}
