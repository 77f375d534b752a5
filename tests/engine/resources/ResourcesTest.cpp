/*
 * Checks which source answers when several hold the same name, what stays loaded, and how damaged
 * packs show themselves. The fixture gathers what is logged in said, and each test removes the
 * sources it added, since Resources outlives the test.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Program.h"
#include "engine/core/Threads.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "tests/Ground.h"

using namespace Engine;

namespace
{

class ResourcesTest : public testing::Test
{
protected:
    ResourcesTest() : folder(Ground::Folder() / "resources")
    {
        // The sink holds this, so the destructor must put another in its place before said is
        // gone.
        Log::Sink = [this](LogLevel, std::string_view text) { said += text; };
    }
    ~ResourcesTest() override { Log::Sink = Log::ToStandardError; }

    std::filesystem::path folder;
    std::string said;
};

TEST_F(ResourcesTest, LooksInDownloadsThenPacksThenLooseFiles)
{
    WriteFile(folder / "loose/Texts/a.txt", "loose a");
    WriteFile(folder / "loose/Texts/b.json", "loose b");
    WriteFile(folder / "down/Texts/a.txt", "new a");
    PackSource::Write(folder / "base.pack", {{"Texts/a.txt", "packed a"}, {"Texts/b.json", "packed b"}});
    const auto loose = New<FolderSource>(folder / "loose"), down = New<FolderSource>(folder / "down");
    const auto pack = New<PackSource>(folder / "base.pack");
    Resources::Add(loose, Resources::Priority::Loose);
    Resources::Add(pack, Resources::Priority::Pack);
    EXPECT_EQ(Resources::ReadText("Texts/a"), "packed a");
    // Nothing holds the text read before, so it is let go here; were it still loaded, the next
    // read could give "packed a" again.
    Resources::UnloadUnused();
    Resources::Add(down, Resources::Priority::Downloaded);
    EXPECT_EQ(Resources::ReadText("Texts/a"), "new a");
    EXPECT_EQ(Resources::ReadText("Texts/b"), "packed b");
    EXPECT_EQ(Resources::ReadText("Texts/c"), "");
    // base.pack lies right beside the source folders, yet a path that climbs out of a source finds
    // nothing.
    EXPECT_EQ(Resources::ReadText("../base.pack"), "");
    EXPECT_EQ(Resources::List("Texts"), (std::vector<std::string>{"Texts/a.txt", "Texts/b.json"}));

    const Ref<TextAsset> used = Resources::Load<TextAsset>("Texts/a");
    Resources::UnloadUnused();
    EXPECT_EQ(Resources::LoadedCount(), 1);

    const Task<Ref<TextAsset>> later = Resources::LoadAsync<TextAsset>("Texts/b");
    EXPECT_FALSE(later.IsDone());
    Threads::Finish();
    EXPECT_TRUE(later.IsDone());
    EXPECT_EQ(Resources::LoadedCount(), 2);
    Resources::Remove(*loose);
    Resources::Remove(*pack);
    Resources::Remove(*down);
}

TEST_F(ResourcesTest, ADamagedPackIsNamed)
{
    PackSource::Write(folder / "p.pack", {{"a.txt", std::string(1000, 'a')}});
    std::string bytes = ReadFile(folder / "p.pack");
    WriteFile(folder / "short.pack", bytes.substr(0, 20));
    bytes[bytes.size() - 3] ^= 1;
    WriteFile(folder / "bent.pack", bytes);
    // A pack cut off after 20 bytes fails when it is opened. One flipped bit near the end comes to
    // light only when the entry is read, which then gives an empty text and a line in the log.
    EXPECT_THROW(New<PackSource>(folder / "short.pack"), std::runtime_error);
    const auto bent = New<PackSource>(folder / "bent.pack");
    Resources::Add(bent, Resources::Priority::Pack);
    EXPECT_EQ(Resources::ReadText("a"), "");
    EXPECT_NE(said.find("bent.pack: a.txt is damaged"), std::string::npos);
    Resources::Remove(*bent);
}

}
