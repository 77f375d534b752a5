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
        std::string Question() const override { throw std::runtime_error("no words"); }
    };
    const ExpectedFailure expected("no words");
    EXPECT_FALSE(Await(New<Work>()->MayLeave()));
}

}
