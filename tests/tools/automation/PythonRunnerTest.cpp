/*
 * Checks that an argument full of shell characters reaches Python unchanged, that the printed
 * line's end comes back as a tab, and that a missing script gives empty text.
 */
#include "tools/spare/PythonRunner.h"

#include <gtest/gtest.h>

#include "engine/store/Folders.h"
#include "tests/Ground.h"

TEST(PythonRunner, AnArgumentArrivesAsItIs)
{
    if (!std::filesystem::exists("/usr/bin/python3")) GTEST_SKIP() << "this machine has no interpreter";
    const std::string script = Ground::Folder() / "echo.py";
    Engine::WriteFile(script, "import sys\nprint(len(sys.argv), sys.argv[1])\n");
    // Python counts the script itself, hence 2.
    EXPECT_EQ(PythonRunner::RunPythonScript(script, {"it's; $(one) \"word\""}), "2 it's; $(one) \"word\"\t");
    EXPECT_EQ(PythonRunner::RunPythonScript(script + "x"), "");
}
