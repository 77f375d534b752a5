/*
 * Checks that MayLeave answers false for modified work when the question cannot be shown, so a
 * failing popup never costs the player unsaved changes.
 */
#include "game/ui/UnsavedWork.h"

#include "tests/Await.h"
#include "tests/Ground.h"

namespace Custom
{

TEST(UnsavedWork, IsKeptWhenTheQuestionFails)
{
    struct Work final : Object, UnsavedWork
    {
        bool Modified() const override { return true; }
        Task<bool> SaveChanges() override { co_return true; }
    };
    const ExpectedFailure expected("PopupManager"); // there is none yet
    EXPECT_FALSE(Await(New<Work>()->MayLeave()));
}

}
