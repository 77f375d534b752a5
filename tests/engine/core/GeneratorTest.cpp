/*
 * Checks that a generator runs just as far as its loop asks.
 */
#include "engine/core/Generator.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(GeneratorTest, IsWorkedOutAsFarAsSomebodyAsks)
{
    int made = 0;
    // The closure holds the captures, so it must outlive its generators.
    auto count = [&](int end) -> Generator<int>
    {
        for (int i = 0; i < end; ++i)
        {
            ++made;
            co_yield i;
        }
        throw std::runtime_error("no more");
    };
    for (int number : count(10))
        if (number == 2) break;
    EXPECT_EQ(made, 3);
    EXPECT_THROW(for ([[maybe_unused]] int number : count(2)){}, std::runtime_error);
}
