#include <gtest/gtest.h>

#include "engine/core/Program.h"

int main(int argc, char** argv)
{
    testing::InitGoogleTest(&argc, argv);
    Engine::AtStart::Run(Engine::StartStage::Earliest);
    const int result = RUN_ALL_TESTS();
    Engine::Program::Finish();
    return result;
}
