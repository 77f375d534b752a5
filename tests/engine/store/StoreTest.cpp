/*
 * Checks that a Store keeps its values through closing, kills, damaged files and full disks. Apart
 * from the last one, the tests write with one Store and look with another on the same file, so
 * that what they find comes from the disk and not from memory. The fixture gathers what is logged
 * in said.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "tests/Ground.h"

#include <csignal>
#include <sys/resource.h>
#include <sys/wait.h>

using namespace Engine;

namespace
{

class StoreTest : public testing::Test
{
protected:
    StoreTest() : folder(Ground::Folder() / "store"), file(folder / "store.db")
    {
        std::filesystem::create_directories(folder);
        Log::Sink = [this](LogLevel, std::string_view text) { said.emplace_back(text); };
    }
    ~StoreTest() override { Log::Sink = Log::ToStandardError; }

    std::filesystem::path folder, file;
    std::vector<std::string> said;
};

TEST_F(StoreTest, KeepsValuesOfEachKind)
{
    {
        Store store(file);
        store.SetInt("LEVEL", 12);
        store.SetFloat("volume", 0.1f);
        store.SetString("name", "Öz'); DROP TABLE entries; --");
        store.SetInt("old", 1);
        store.Save();
        // No Save follows, so the deletion reaches the file only if closing the store writes it.
        store.DeleteKey("old");
    }
    Store store(file);
    EXPECT_EQ(store.GetInt("LEVEL"), 12);
    EXPECT_EQ(store.GetFloat("volume"), 0.1f);
    EXPECT_EQ(store.GetString("name"), "Öz'); DROP TABLE entries; --");
    EXPECT_EQ(store.GetInt("name", 5), 5);
    EXPECT_FALSE(store.HasKey("old"));
    store.DeleteAll();
    EXPECT_FALSE(store.HasKey("LEVEL"));
}

TEST_F(StoreTest, WhatWasSavedOutlivesAKillAtAnyMoment)
{
    for (int round = 0; round < 25; ++round)
    {
        int saved[2];
        ASSERT_EQ(pipe(saved), 0);
        const pid_t child = fork();
        if (child == 0)
        {
            Store store(file);
            const int start = store.GetInt("count");
            for (int i = start + 1;; ++i)
            {
                store.SetInt("count", i);
                store.SetInt("twin", i);
                // The number goes into the pipe only after Save has succeeded, so each one the
                // parent reads stands for a value that must survive.
                if (!store.Save() || write(saved[1], &i, sizeof i) != sizeof i) _exit(1);
            }
        }
        // Were this end left open here, the reading below would never see the pipe end once the
        // child is gone.
        close(saved[1]);
        int last = 0;
        for (int i = 0; i < round + 1; ++i) ASSERT_EQ(read(saved[0], &last, sizeof last), ssize_t(sizeof last));
        usleep(useconds_t(round) * 137);
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        while (read(saved[0], &last, sizeof last) > 0)
        {}
        close(saved[0]);

        Store store(file);
        // The kill can fall between a save and its report, so the file may be ahead of last; count
        // and twin are saved together and may never differ.
        EXPECT_GE(store.GetInt("count"), last);
        EXPECT_EQ(store.GetInt("twin"), store.GetInt("count"));
    }
}

TEST_F(StoreTest, ADamagedFileIsSetAside)
{
    WriteFile(file, std::string(5000, 'x'));
    {
        Store store(file);
        store.SetInt("a", 1);
        EXPECT_TRUE(store.Save());
    }
    int kept = 0;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        kept += entry.path().string().find("damaged") != std::string::npos;
    EXPECT_EQ(kept, 1);
    EXPECT_EQ(Store(file).GetInt("a"), 1);
    EXPECT_NE(said.at(0).find("store.db"), std::string::npos);
}

TEST_F(StoreTest, AFullDiskIsSaidOnceAndNothingStoredIsLost)
{
    Store(file).SetInt("a", 1);
    auto kept = std::make_unique<Store>(file);
    Store& store = *kept;
    rlimit limit{}, small{};
    getrlimit(RLIMIT_FSIZE, &limit);
    small = limit;
    // Files may not grow past 20,000 bytes, which makes the save fail as on a full disk. With
    // SIGXFSZ ignored, a write beyond that returns an error instead of ending the process.
    small.rlim_cur = 20'000;
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    store.SetString("big", std::string(100'000, 'b'));
    EXPECT_FALSE(store.Save());
    EXPECT_FALSE(store.Save());
    EXPECT_EQ(said.size(), 1u);
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_TRUE(store.Save());
    kept.reset();
    EXPECT_EQ(Store(file).GetInt("a"), 1);
    EXPECT_EQ(Store(file).GetString("big").size(), 100'000u);
}

TEST_F(StoreTest, AFolderThatCannotBeWrittenLeavesAWorkingStore)
{
    // A plain file stands where the store's folder would be, so that folder cannot be made,
    // whatever rights the user has.
    WriteFile(folder / "file", "");
    Store store(folder / "file" / "store.db");
    store.SetInt("a", 3);
    EXPECT_FALSE(store.Save());
    EXPECT_EQ(store.GetInt("a"), 3);
    EXPECT_EQ(said.size(), 1u);
}

}
