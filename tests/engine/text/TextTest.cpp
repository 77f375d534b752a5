/*
 * Lays out texts and checks what comes of it: where lines break, which glyphs, colours and sizes
 * the characters get, how tags, styles, sprites and links are read, and that a whole page of it
 * can be drawn. The fixture builds a scene with a camera and a canvas, Add hangs a text under the
 * canvas, and Characters() gives the laid-out characters. The texts stay there until the fixture
 * destroys the scene.
 */
#include <gtest/gtest.h>

#include "engine/core/Program.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Glyphs.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Window.h"
#include "engine/input/Input.h"
#include "engine/resources/Styles.h"
#include "engine/scene/Template.h"
#include "engine/text/AsWritten.h"
#include "engine/text/Text.h"

using namespace Engine;

namespace
{

class LinkListener : public Component
{
    DESCRIBE(LinkListener, Component, OnClickLink)

public:
    void OnClickLink(std::string link) { heard.push_back(link); }
    std::vector<std::string> heard;
};
REGISTER(LinkListener)

class TextTest : public testing::Test
{
protected:
    TextTest()
    {
        scene = Node::Create("scene");
        Node::Create("camera", scene)->Add<Camera>();
        canvas = Node::Create("canvas", scene);
        canvas->Add<Canvas>();
    }
    ~TextTest() override { scene->DestroyNow(); }

    Text& Add(std::string text, float y, Vector2 size = {600, 100})
    {
        // The canvas holds the node once this Ref is gone, so the returned reference stays valid
        // until the scene is destroyed.
        const Ref<Node> node = Node::Create("text", canvas);
        node->SetSize(size);
        node->SetLocalPosition({0, y, 0});
        Text& added = node->Add<Text>();
        added.SetText(std::move(text));
        return added;
    }

    Ref<Node> scene, canvas;
};

TEST_F(TextTest, BreaksLinesWhereALanguageMay)
{
    const std::tuple<const char*, float, const char*> cases[] = {
        {"Sweets fall down and down", 250, "Sweets fall |down and down"},
        {"Still in the oven. Come back soon!", 480, "Still in the oven. |Come back soon!"}, // "soon!" is not left alone
        {"하트를 모으면 상자가 열려요", 300, "하트를 모으면 |상자가 열려요"},
        {"赤いお菓子を集めるとチョウチョを投げてくれるよ！", 530, "赤いお菓子を集めると|チョウチョを投げてくれるよ！"},
        {"現在データを読み込めません。", 290, "現在データを|読み込めません。"},
        {"あまいおかしが、ふってくる。", 330, "あまいおかしが、|ふってくる。"},
        {"あとでもう一度お試しください。", 290, "あとでもう一度|お試しください。"},
        {"まずは上位3人です。", 230, "まずは|上位3人です。"},
        {"ふってくるふってくる", 200, "ふってくるふ|ってくる"}}; // a phrase that is too long
    for (const auto& [text, width, lines] : cases)
    {
        std::string broken = text;
        int line = 0;
        for (const TextCharacter& character : Add(text, 0, {width, 300}).Characters())
            if (std::exchange(line, character.line) != character.line) broken.insert(character.index + size_t(character.line) - 1, "|");
        EXPECT_EQ(broken, lines);
    }
    EXPECT_EQ(Add("one\ntwo<br>three", 0, {0, 0}).LineCount(), 3);
}

TEST_F(TextTest, ShowsWhateverPlayersWrite)
{
    const auto& painted = Add("Hi 😀👍🏽 ❤️!", 0).Characters();
    // Pictures with colours of their own become p, letters l; spaces are not visible and give
    // nothing. The thumb and its skin tone count as one p.
    std::string kinds;
    for (const TextCharacter& one : painted)
        if (one.isVisible) kinds += one.surface.kind == Surface::Own ? 'p' : 'l';
    EXPECT_EQ(kinds, "llpppl") << "the thumb has its colour";
    EXPECT_LT(painted[4].origin.x, painted[5].origin.x);

    const auto& hebrew = Add("שלום 12", 0).Characters(); // from right to left, but not its number
    ASSERT_EQ(hebrew.size(), 7u);
    EXPECT_EQ(Add("🇰🇷\uFFFF", 0).LineCount(), 1);
    // Characters stand in the order they are read: 0 to 3 are the letters, 5 and 6 the digits. The
    // letters run leftwards and the number follows to their left, but within it 1 stands left of
    // 2.
    EXPECT_GT(hebrew[0].origin.x, hebrew[3].origin.x);
    EXPECT_GT(hebrew[3].origin.x, hebrew[6].origin.x);
    EXPECT_GT(hebrew[6].origin.x, hebrew[5].origin.x);
}

TEST_F(TextTest, ReadsTagsAndShowsWhatIsNone)
{
    Text& text = Add("a<color=#ff0000>b<size=200%>c</size></color>d <3 <unknown>", 0);
    const auto& characters = text.Characters();
    EXPECT_EQ(characters[1].color, Color(1, 0, 0));
    EXPECT_EQ(characters[2].color, Color(1, 0, 0));
    EXPECT_GT(characters[2].advance, characters[1].advance * 1.5f);
    EXPECT_EQ(characters[3].color, Color());
    EXPECT_EQ(characters[5].character, U'<');
    EXPECT_EQ(characters.size(), std::string("abcd <3 <unknown>").size());

    const std::string name = "<size=900>Eve <b>";
    const auto& named = Add("Hi <b>" + AsWritten(name) + "</b>!", 0).Characters();
    // "Hi " and "!" make 4 and the bold tags none, so each character of the name is shown,
    // brackets included.
    ASSERT_EQ(named.size(), 4 + name.size());
    EXPECT_EQ(named[3].character, U'<');
    EXPECT_EQ(named[3].size, named[0].size);
}

TEST_F(TextTest, ShrinksToFit)
{
    Text& text = Add("A very long word of thanks to everybody", 0, {200, 40});
    text.SetFewestSize(8);
    EXPECT_LT(text.ShownSize(), 32);
    EXPECT_GT(text.ShownSize(), 8);
    EXPECT_LE(text.PreferredSize(200).x, 200);
}

TEST_F(TextTest, SaysWhenItOverflows)
{
    // With a fewestSize of 0 a text does not shrink. At 110 by 40 "Two words" needs a second line,
    // for which there is no height; 80 holds both, and 40 is enough once it may shrink to 10. A
    // room of 0 by 0 sets no limit. A word that cannot be broken overflows by its width, however
    // high the room.
    const struct
    {
        const char* text;
        Vector2 room;
        float fewestSize;
        bool overflows;
    } cases[] = {{"Two words", {300, 40}, 0, false},        {"Two words", {110, 40}, 0, true},   {"Two words", {110, 80}, 0, false},
                 {"Two words", {110, 40}, 10, false},       {"Two words", {0, 0}, 0, false},     {"Felicitaciones", {150, 400}, 0, true},
                 {"Felicitaciones", {150, 400}, 10, false}, {"맞춰보세요", {100, 400}, 0, true}, {"もらえません", {100, 400}, 0, true},
                 {"赤いお菓子", {100, 400}, 0, false}};
    for (const auto& [words, room, fewestSize, overflows] : cases)
    {
        Text& text = Add(words, 0, room);
        text.SetFewestSize(fewestSize);
        EXPECT_EQ(text.Overflows(), overflows) << words << " in " << room.x << " by " << room.y << ", down to " << fewestSize;
    }
}

TEST_F(TextTest, KeepsSpritesWithTheirNumbersAndLinesAtTheirIndent)
{
    Text& price = Add("Buy for <sprite=Coin>900", 0, {190, 200});
    price.SetColor({1, 0, 0, 0.5f});
    // "Buy for " takes 0 to 7, so the sprite is 8. It moves to the second line with its number,
    // and of the text's colour it takes only the alpha.
    const TextCharacter& coin = price.Characters()[8];
    EXPECT_EQ(coin.sprite, Sprite::Named("Coin"));
    EXPECT_EQ(coin.color, Color(1, 1, 1, 0.5f));
    EXPECT_EQ(coin.line, 1);

    Text& list = Add("-<indent=60px>one two three</indent><br>-", 0, {200, 200});
    list.SetAlign(TextAlign::Left, TextVertical::Top);
    ASSERT_EQ(list.LineCount(), 3);
    // The room is 200 wide around 0, so lines begin at -100, and at -40 with the indent of 60.
    // Character 9 is the first of "three", which has wrapped and keeps the indent; after the
    // closing tag it is gone.
    EXPECT_EQ(list.Characters()[1].origin.x, -40);
    EXPECT_EQ(list.Characters()[9].origin.x, -40);
    EXPECT_EQ(list.Characters().back().origin.x, -100);
}

TEST_F(TextTest, TakesItsLookFromAStyle)
{
    // &lt; lets the style tag through the XML as part of the text. The size given beside the style
    // holds, though the style is named after it.
    const Ref<Node> node =
        Template::Read(R"(<node><Text size="11" style="Body" text="a&lt;style=Amount>b"/></node>)", "Styled")->Make(canvas);
    Text& text = *node->Get<Text>();
    EXPECT_EQ(text.FontSize(), 11);
    EXPECT_EQ(text.Characters()[0].color, Styles::FindColor("ink").value());
    EXPECT_NE(text.Characters()[1].color, text.Characters()[0].color);
    EXPECT_GT(text.Characters()[1].size, 11);
    for (const std::string& style : Styles::Names()) EXPECT_TRUE(text.SetStyle(style)) << style;

    Template::Read(R"(<node><Text style="Nobody" color="purple.nothing"/></node>)", "Misspelt");
    EXPECT_EQ(Template::TakeProblems().size(), 2u);
}

TEST_F(TextTest, TellsOfTapsOnItsLinks)
{
    const Ref<Node> node = Template::Read(R"(<node size="600 100"><Text/><TextLinks click="OnClickLink"/></node>)", "Linked")->Make(canvas);
    const auto& listener = canvas->Add<LinkListener>();
    Text& text = *node->Get<Text>();
    text.SetText("<link=terms>Terms</link> and <link=\"privacy\">privacy</link>");
    Program::Step();
    // In "Terms and privacy", 12 lies in the second link, 7 in "and" and 1 in the first, so the
    // middle tap must not be heard.
    for (const size_t tapped : {12u, 7u, 1u})
    {
        const Vector2 at = canvas->Get<Canvas>()->ToScreen(text.Characters()[tapped].origin + Vector3(4, 8));
        Input::Press(at);
        Input::Release(at);
        Program::Steps(3);
    }
    EXPECT_EQ(listener.heard, (std::vector<std::string>{"privacy", "terms"}));
}

TEST_F(TextTest, ALetterKeepsWhatLiesInsideItsFrame)
{
    std::vector<Font::Placed> placed;
    Font::Default()->Shape("回", placed);
    const Rect part = placed.at(0).form->part;
    constexpr int size = GlyphPages::PageSize;
    // The sign is a frame within a frame: a row through its middle crosses four strokes, and would
    // cross two if the inner one were lost.
    int strokes = 0;
    GlyphPages::ChangeAll();
    GlyphPages::ForEachChange([&](int, int fromRow, int, const uint8_t* texels)
    {
        // part is in fractions of a page and texels begins at fromRow, so that row is taken off
        // before the offset is worked out. A stroke is counted where the values rise through 128.
        const uint8_t* const row = texels + (int(part.Center().y * size) - fromRow) * size + int(part.x * size);
        strokes = 0;
        for (int x = 1; x < int(part.width * size); ++x) strokes += row[x - 1] < 128 && row[x] >= 128;
    });
    EXPECT_EQ(strokes, 4);
}

TEST_F(TextTest, Picture)
{
    if (!Window::Open({.title = "Text", .width = 720, .height = 1280, .isOffscreen = true})) GTEST_SKIP() << "nothing to draw on";
    canvas->Add<Image>().SetColor({0.96f, 0.9f, 0.95f});
    Add("Marzipan Meadow", 500).SetFontSize(72);
    Text& title = Add("Level <color=#ffe14d>12</color> clear!", 400);
    title.SetFontSize(64);
    title.SetOutline(5, {0.55f, 0.2f, 0.45f});
    title.SetShadow({0, -5}, {0.3f, 0.1f, 0.3f, 0.4f});
    Text& korean = Add("달콤한 과자가 떨어져요! 세 개를 맞춰 보세요.", 280);
    korean.SetColor({0.4f, 0.2f, 0.4f});
    Text& japanese = Add("あまいお菓子が、ふってくる。三つそろえて消そう！", 180);
    japanese.SetColor({0.2f, 0.3f, 0.5f});
    Text& left = Add(
        "Left and on top, with <b>bold</b> words, <size=150%>large</size> ones and a text that is long enough to be broken into several lines.",
        0, {560, 200});
    left.SetAlign(TextAlign::Left, TextVertical::Top);
    left.SetColor({0.2f, 0.2f, 0.2f});
    Text& wave = Add("Wave, wave, wave", -200);
    wave.SetFontSize(56);
    wave.SetColor({0.9f, 0.4f, 0.3f});
    wave.SetBend([](std::vector<TextCharacter>& characters)
    {
        for (TextCharacter& character : characters)
            for (Vector3& corner : character.corners) corner.y += std::sin(corner.x / 60) * 24;
    });
    Add("16 units are small but clear: 0123456789 !?&%", -320).SetFontSize(16);
    Add("Buy for <style=Amount><sprite=Coin>900</style>, <style=Title>read</style> the <link=terms>terms</link>", -420).SetStyle("Body");
    Program::Steps(3);
    Window::Draw();
    Window::Save("build/pictures/text.png");
    const Picture picture = Window::Read();
    // The background's red is about 245. Texts with a red of 0.2 come to 51 and are counted, while
    // 0.4 gives 102 and is not.
    int dark = 0;
    for (const Color32& pixel : picture.pixels) dark += pixel.r < 100;
    EXPECT_GT(dark, 2000);
}

}
