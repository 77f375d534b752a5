/*
 * Paints small SVG files, packs them with a separate program and checks which sprites are found,
 * what pixels are drawn and how many pages the atlas holds. A test writes its art, then calls Pack
 * and Mount in this order, and looks sprites up or takes a shot of the images it shows. Builds get
 * their own folder but share one cache, and Mount offers only build one, so a second build is
 * looked at as files.
 */
#include "tests/engine/drawing/Stage.h"

#include "engine/drawing/Atlas.h"

using namespace Engine;

namespace
{

/// Art of its own, drawn by the build's program.
class AtlasTest : public Stage
{
protected:
    AtlasTest()
    {
        // What an earlier run left, its cache included, would hide whether this one draws
        // anything.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder / "art/looks");
    }

    // One plain square; its size or colour tells the tests which picture they got.
    void Paint(const std::string& path, const char* color, int size = 20)
    {
        WriteFile(
            folder / "art" / (path + ".svg"),
            fmt::format(
                R"(<svg xmlns="http://www.w3.org/2000/svg" width="{0}" height="{0}" density="1"><rect width="{0}" height="{0}" fill="{1}"/></svg>)",
                size, color));
    }

    bool Pack(const char* build = "one")
    {
        const std::filesystem::path program = Folders::BuiltAssets().parent_path() / "pack_art";
        return std::system(fmt::format("'{0}' '{1}/art' '{1}/{2}/atlas' '{1}/cache' 2>/dev/null", program.string(), folder.string(), build)
                               .c_str()) == 0;
    }

    void Mount() { Resources::Add(New<FolderSource>(folder / "one"), Resources::Priority::Downloaded); }

    // Named after the test, so tests do not share files.
    const std::filesystem::path folder =
        std::filesystem::path("build/test-atlas") / testing::UnitTest::GetInstance()->current_test_info()->name();
};

TEST_F(AtlasTest, FoldersWithACapitalTellSpritesOfOneNameApart)
{
    Paint("backgrounds/MainBG/bg", "red", 10);
    Paint("backgrounds/PlayBG/bg", "blue", 20);
    Paint("MainBG/only", "red", 30);
    Paint("play/top", "red", 40);
    ASSERT_TRUE(Pack());
    Mount();
    // Two sprites are called bg, so the folder with a capital is needed; a name that occurs once
    // also does without. The folder play has no capital and does not count, so PlayBG/top finds
    // top as well.
    const std::pair<const char*, float> names[] = {{"MainBG/bg", 10}, {"Sprites/PlayBG/bg", 20}, {"only", 30}, {"MainBG/only", 30},
                                                   {"top", 40},       {"PlayBG/top", 40}};
    for (const auto& [name, size] : names) EXPECT_EQ(Sprite::Named(name)->Size().x, size) << name;
    for (const char* name : {"bg", "PlayBG/only", "", "zebra"}) EXPECT_FALSE(Sprite::Exists(name)) << name;

    // A second top, again in a folder without a capital, cannot be told apart, so packing fails.
    Paint("lobby/top", "blue");
    EXPECT_FALSE(Pack());
}

TEST_F(AtlasTest, ASecondBuildDrawsOnlyWhatIsNew)
{
    Paint("kept", "red");
    Paint("changed", "green");
    ASSERT_TRUE(Pack());
    Mount();
    Paint("changed", "blue");
    ASSERT_TRUE(Pack("two"));
    const std::string kept = Atlas::PathOf(*Sprite::Named("kept"));
    // This holds for one and the same file, not for two with equal bytes.
    EXPECT_TRUE(std::filesystem::equivalent(folder / "one" / kept, folder / "two" / kept));
    EXPECT_FALSE(std::filesystem::exists(folder / "two" / Atlas::PathOf(*Sprite::Named("changed"))));
}

TEST_F(AtlasTest, ArtIsLoadedWhenDrawnAndGivesWayWhenItIsSeenNoMore)
{
    constexpr int count = 10, loss = 2; // large pictures are not kept to the last bit
    for (int i = 0; i < count; ++i)
    {
        Paint(fmt::format("box{}", i), fmt::format("rgb({},0,0)", i * 20).c_str(), 700); // one on a page
        Paint(fmt::format("sky{}", i), fmt::format("rgb({},0,0)", i * 20).c_str(), 1300); // on none
    }
    Paint("sun", "rgb(0,200,0)");
    ASSERT_TRUE(Pack());
    Mount();
    Image& image = AddImage("box0", {});
    AddImage("sun", {300, 0});
    // Adding images reads nothing; the first shot does.
    EXPECT_EQ(Atlas::SpriteCount(), 0);
    for (const char* kind : {"box", "sky"})
        for (int i = 0; i <= count; ++i)
        {
            // The last round shows picture 0 again after the nine others.
            image.SetSprite(fmt::format("{}{}", kind, i % count));
            const Picture picture = Shoot("Backgrounds");
            EXPECT_NEAR(At(picture, {}).r, i % count * 20, loss);
            EXPECT_EQ(At(picture, {300, 0}).g, 200);
            std::filesystem::remove(folder / "one" / Atlas::PathOf(*Sprite::Named("sun"))); // what is seen all the time is read once
            EXPECT_EQ(Atlas::PageCount(), Atlas::UsualPages);
            EXPECT_LE(Atlas::Bytes(), 60 << 20);
        }

    Image& other = AddImage("box0", {0, 400});
    for (int i = 0; i <= count; i += 2)
    {
        // Both images change in the same frame: 0 and 1, then 2 and 3.
        image.SetSprite(fmt::format("box{}", i % count));
        other.SetSprite(fmt::format("box{}", (i + 1) % count));
        const Picture picture = Shoot("Boxes");
        EXPECT_NEAR(At(picture, {}).r, i % count * 20, loss);
        EXPECT_NEAR(At(picture, {0, 400}).r, (i + 1) % count * 20, loss);
        EXPECT_EQ(Atlas::PageCount(), Atlas::UsualPages) << "what comes in one frame is more than the empty page holds";
    }

    std::vector<Ref<Node>> crowd;
    for (int i = 0; i < count; ++i) crowd.emplace_back(&AddImage(fmt::format("box{}", i).c_str(), {0, float(i) * 10}).GetNode());
    Shoot("Crowd");
    EXPECT_GE(Atlas::PageCount(), count);
    for (const Ref<Node>& one : crowd) one->Destroy();
    for (int frame = 0; frame < 700; ++frame) Program::Step(), Window::Draw();
    EXPECT_EQ(Atlas::PageCount(), Atlas::UsualPages) << "the rush is over";
    EXPECT_EQ(At(Shoot("Backgrounds"), {300, 0}).g, 200);
}

TEST_F(AtlasTest, ArtIsAsSharpAsItIsSeen)
{
    std::string lines;
    // Lines one unit wide with gaps as wide: at half size they blur into an even tone.
    for (int x = 0; x < 100; x += 2) lines += fmt::format(R"(<rect x="{}" width="1" height="100"/>)", x);
    WriteFile(folder / "art/lines.svg",
              fmt::format(R"(<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100" density="1">{}</svg>)", lines));
    ASSERT_TRUE(Pack());
    Mount();
    Image& image = AddImage("lines", {});
    const auto contrast = [&](float scale)
    {
        image.GetNode().SetScale(scale);
        const Picture picture = Shoot("Lines");
        // The picture reaches from -50 to 50, so these are the middles of the line at 40 and the
        // gap beside it.
        const Color32 one = At(picture, {-9.5f, 0}), next = At(picture, {-8.5f, 0});
        return std::abs(one.b - next.b);
    };
    EXPECT_LT(contrast(0.5f), 10);
    EXPECT_GT(contrast(1), 150) << "it still lies there in half its resolution";
    // Without the file, the full resolution can come only from memory after the image was small
    // for a while.
    std::filesystem::remove(folder / "one" / Atlas::PathOf(*Sprite::Named("lines")));
    contrast(0.5f);
    EXPECT_GT(contrast(1), 150) << "it was read once more";
}

TEST_F(AtlasTest, OfADamagedFileTheOtherPictureIsSeen)
{
    Paint("wall", "#fa0000", 700);
    ASSERT_TRUE(Pack());
    Mount();
    const std::string file = (folder / "one" / Atlas::PathOf(*Sprite::Named("wall"))).string(), bytes = ReadFile(file);
    // The file holds a small picture first and the large one behind it.
    const size_t half = SpriteFile::EndOfFirst(bytes);
    ASSERT_LT(half, bytes.size());
    Image& image = AddImage("wall", {});
    image.GetNode().SetScale(0.5f);
    // Spoils part of the first picture in a copy; bytes stays whole for later.
    WriteFile(file, std::string(bytes).replace(12, 20, 20, 'x'));
    EXPECT_TRUE(IsNear(At(Shoot("Damaged"), {150, -150}), {250, 0, 0, 255})) << "the large one, made small";

    image.GetNode().SetScale(1);
    WriteFile(file, bytes);
    // Whole, cut within the second picture, cut within the first: the remaining one is shown in
    // full size, and with none left the background is seen. Sizes go down because resize_file can
    // cut but not bring bytes back.
    for (const auto& [size, isSeen] : {std::pair(bytes.size(), true), {half + (bytes.size() - half) / 2, true}, {half / 2, false}})
    {
        std::filesystem::resize_file(file, size);
        Atlas::Clear();
        const Picture picture = Shoot("Damaged");
        for (const Vector2 place : {Vector2(0, 300), Vector2(300, -300)})
            EXPECT_TRUE(IsNear(At(picture, place), isSeen ? Color32{250, 0, 0, 255} : ToColor32(camera.Background()))) << size;
    }
}

}
