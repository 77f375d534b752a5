/*
 * Takes a short undo history back and forth twice, to show that a step gives back the values it
 * was made with.
 */
#include "tools/editor/Kestrune.h"

#include <gtest/gtest.h>

using namespace Engine;
using namespace Q7NModule::Kestrune;

TEST(Kestrune, AStepKeepsWhatItsUndoNeeds)
{
    int width = 3, height = 4;
    KestruneHelper::Reset();
    // The arguments are read before Do runs the first function, so undo gets 3 and 4 although both
    // are 9 by then.
    KestruneHelper::Do(New<Command<int, int>>([&] { width = height = 9; }, [&](int formerWidth, int formerHeight)
    {
        width = formerWidth;
        height = formerHeight;
    }, width, height));
    KestruneHelper::Do(New<Command<>>(nullptr, nullptr)); // a step all the same
    for (int time = 0; time < 2; ++time)
    {
        EXPECT_EQ(std::pair(width, height), std::pair(9, 9));
        KestruneHelper::Undo();
        EXPECT_EQ(width, 9);
        KestruneHelper::Undo();
        EXPECT_EQ(std::pair(width, height), std::pair(3, 4));
        KestruneHelper::Redo();
        KestruneHelper::Redo();
    }
    KestruneHelper::Reset();
}
