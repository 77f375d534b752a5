/*
 * Checks that a drawn level reads the same after MARZIPAN_ASSETS is pointed at a folder named
 * "none", and that level 4000 gets an empty file name.
 */
#include "game/levels/DrawnLevels.h"

#include "engine/store/Folders.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(DrawnLevels, AnInstalledGameHasThemToo)
{
    const std::string level = "MASTER/000_NORMAL/000_NORMAL/12.json", drawn = DrawnLevels::Read(DrawnLevels::FileOf(level));
    setenv("MARZIPAN_ASSETS", (Folders::Data() / "none").c_str(), 1);
    EXPECT_EQ(DrawnLevels::Read(DrawnLevels::FileOf(level)), drawn);
    EXPECT_EQ(DrawnLevels::FileOf("MASTER/000_NORMAL/000_NORMAL/4000.json"), "");
}
