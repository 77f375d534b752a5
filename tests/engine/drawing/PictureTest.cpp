/*
 * Draws real frames into an offscreen window and checks single pixels of them, along with draw
 * calls and log messages. Each test builds its images below the stage's world, takes a picture
 * with Shoot and reads it with At, which takes world points as the stage's camera sees them.
 * Pixels are compared exactly where a flat colour is expected and loosely where art or blending is
 * involved. Tests that catch log messages put the usual sink back once the picture is taken.
 */
#include "tests/engine/drawing/Stage.h"

#include "engine/core/Log.h"
#include "engine/drawing/Atlas.h"
#include "engine/drawing/Masks.h"
#include "engine/drawing/Opacity.h"
#include "engine/drawing/Particles.h"

using namespace Engine;

namespace
{

// Tests choose from these by an index modulo 6, so the number of names and that 6 must change
// together.
constexpr const char* sweets[] = {"block_r", "block_y", "block_g", "block_b", "block_p", "block_o"};
constexpr Color32 red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255}, white{255, 255, 255, 255}, black{0, 0, 0, 255};

using PictureTest = Stage;

}

TEST_F(PictureTest, BoardIsCutByItsMaskAndTakesFewCalls)
{
    AddImage("Meadow", {0, 0});
    const Ref<Node> board = Node::Create("Board", world);
    // Moves the board by four cells of 76 units, so that the middle cell (4, 4) lies on the
    // world's origin.
    board->SetLocalPosition({-4 * 76, -4 * 76});
    const std::map<int, const char*> specials{
        {22, "block_bomb"}, {23, "block_rainbow"}, {32, "block_missile"}, {33, "block_line_horizontal"}, {42, "block_line_vertical"}};
    // The mask has 38 pixels per cell. Its sprite is made with 0.5 pixels per unit, so 342 pixels
    // span 684 units, exactly nine cells of 76.
    const Ref<Texture> shape = Texture::Create(9 * 38, 9 * 38, TextureFormat::Alpha);
    for (int y = 0; y < 9; ++y)
        for (int x = 0; x < 9; ++x)
        {
            const Vector2 place{float(x) * 76, float(y) * 76};
            const bool isHole = (x == 4 && y == 4) || (x < 2 && y > 6);
            if (!isHole) AddImage((x + y) % 2 ? "board_sell_2" : "board_sell_1", place, board);
            const auto special = specials.find(x * 10 + y);
            // Sweets are put into the holes as well, so that only the mask can keep them out of
            // the picture. The formula scatters the kinds but gives the same board on every run.
            Image& sweet =
                AddImage(special != specials.end() ? special->second : sweets[(x * 7 + y * 5 + x * x * y + y / 2) % 6], place, board);
            sweet.SetSorting(SortingLayer::Game, 1);
            sweet.SetMaterial("MaskSprite3");
            for (int i = 0; !isHole && i < 38 * 38; ++i) shape->SetPixel(x * 38 + i % 38, y * 38 + i / 38, {255, 255, 255, 255});
        }
    const Ref<Node> mask = Node::Create("Mask", board);
    mask->SetLocalPosition({4 * 76, 4 * 76});
    mask->Add<SpriteMask>().SetSprite(Sprite::Create(shape, {0, 0, 9 * 38, 9 * 38}, {0.5f, 0.5f}, 0.5f));

    const Picture masked = Shoot("Board");
    // Must be read before the next Shoot, which draws another frame.
    EXPECT_LE(Device::LastFrame().drawCalls, 4);
    mask->SetActive(false);
    const Picture whole = Shoot("BoardWithoutMask");
    EXPECT_FALSE(IsNear(At(whole, {0, 0}), At(masked, {0, 0}))); // the sweet in the hole
    EXPECT_EQ(At(whole, {76, 0}), At(masked, {76, 0}));
}

TEST_F(PictureTest, ImagesFillTheirRectangles)
{
    const auto add = [&](const char* sprite, Vector2 place, Vector2 size, ImageMode mode) -> Image&
    {
        Image& image = AddImage(sprite, place);
        image.GetNode().SetSize(size);
        image.SetMode(mode);
        return image;
    };
    add("Panel", {0, 330}, {660, 560}, ImageMode::Sliced);
    add("ButtonGreen", {-150, 500}, {260, 92}, ImageMode::Sliced);
    add("ButtonRed", {150, 500}, {120, 92}, ImageMode::Sliced);
    add("PanelInner", {0, 330}, {560, 150}, ImageMode::Sliced);
    add("BarBack", {0, 180}, {500, 36}, ImageMode::Sliced);
    add("ButtonBlue", {-200, 330}, {60, 40}, ImageMode::Sliced); // smaller than its borders
    add("block_r", {100, 330}, {300, 100}, ImageMode::Tiled);
    Image& wide = add("block_y", {-100, 330}, {150, 70}, ImageMode::Simple);
    wide.SetKeepAspect(true);
    // The sprite is square, so of 150 by 70 it fills the largest centred square, 70 by 70.
    EXPECT_EQ(wide.Bounds(), Rect(-35, -35, 70, 70));

    // six times the same square, filled by three eighths: where it is seen, and where not
    const struct
    {
        // Of 100 units three eighths are 37.5, so a fill from the left covers x -50 to -12.5: -40
        // is blue and 0 is not. Round the middle it is 135 degrees, which counted clockwise from
        // the top takes in the right side at 90 but not the left at 270.
        FillFrom from;
        Vector2 seen, hidden;
    } fills[] = {{FillFrom::Left, {-40, 0}, {0, 0}},       {FillFrom::Right, {40, 0}, {0, 0}},
                 {FillFrom::Bottom, {0, -40}, {0, 0}},     {FillFrom::Top, {0, 40}, {0, 0}},
                 {FillFrom::Clockwise, {40, 0}, {-40, 0}}, {FillFrom::CounterClockwise, {-40, 0}, {40, 0}}};
    for (size_t i = 0; i < std::size(fills); ++i)
    {
        const Vector2 place{-300 + float(i) * 120, -100};
        Image& plain = add("", place, {100, 100}, ImageMode::Filled);
        plain.SetFillFrom(fills[i].from);
        plain.SetFill(0.375f);
        plain.SetColor({0, 0, 1});
        Image& sweet = add("block_o", place + Vector2(0, -130), {100, 100}, ImageMode::Filled);
        sweet.SetFillFrom(fills[i].from);
        sweet.SetFill(0.7f);
    }
    Image& turned = add("block_line_horizontal", {-200, -400}, {120, 120}, ImageMode::Simple);
    turned.GetNode().SetAngle(30);
    add("block_missile", {0, -400}, {0, 0}, ImageMode::Simple).GetNode().SetScale({2, 1, 1});
    add("block_bomb", {150, -400}, {120, 120}, ImageMode::Simple);
    add("block_bomb", {280, -400}, {120, 120}, ImageMode::Simple).SetFlip(true, false);

    const Picture picture = Shoot("Images");
    // Sliced, tiled, filled, turned and flipped images all share one call; a mode that needed a
    // state of its own would break this.
    EXPECT_EQ(Device::LastFrame().drawCalls, 1);
    for (size_t i = 0; i < std::size(fills); ++i)
    {
        const Vector2 place{-300 + float(i) * 120, -100};
        EXPECT_EQ(At(picture, place + fills[i].seen), blue) << i;
        EXPECT_NE(At(picture, place + fills[i].hidden), blue) << i;
    }
}

TEST_F(PictureTest, OpacityAndClipsHoldForAllBelow)
{
    const Ref<Node> scroll = Node::Create("Scroll", world);
    scroll->SetLocalPosition({0, 300});
    scroll->SetSize({400, 200});
    scroll->SetAngle(15);
    scroll->Add<Clip>();
    scroll->Add<Image>().SetColor({1, 1, 1, 0.5f});
    // The row is wider than the view on purpose. The first sweet, turned by 15 degrees with its
    // parent, would lie around (-267, 291), right where the test later expects bare background at
    // (-260, 300).
    for (int i = 0; i < 8; ++i) AddImage(sweets[i % 6], {-260 + float(i) * 75, 60}, scroll);
    const Ref<Node> inner = Node::Create("Inner", scroll);
    inner->SetLocalPosition({150, -50});
    inner->SetSize({200, 60});
    inner->Add<Clip>();
    for (int i = 0; i < 4; ++i) AddImage(sweets[i], {-100 + float(i) * 70, 0}, inner);

    const Ref<Node> faded = Node::Create("Faded", world);
    faded->Add<Opacity>().SetAlpha(0.5f);
    Image& square = AddImage("", {-200, 0}, faded);
    square.GetNode().SetSize({100, 100});
    square.SetColor({1, 0, 0});

    Image& round = AddImage("Dot", {100, -100});
    round.GetNode().SetSize({260, 260});
    round.GetNode().Add<ShapeClip>();
    Image& inRound = AddImage("", {0, 0}, round.GetNode());
    inRound.GetNode().SetSize({260, 100});
    inRound.SetColor({0, 0, 1});
    Image& hole = AddImage("Star", {-180, -380});
    hole.GetNode().SetSize({200, 200});
    auto& cut = hole.GetNode().Add<ShapeClip>();
    cut.SetInverted(true);
    cut.SetImageShown(false);
    Image& curtain = AddImage("", {0, 0}, hole.GetNode());
    curtain.GetNode().SetSize({340, 240});
    curtain.SetColor({0, 0, 0, 0.6f});

    const Picture picture = Shoot("Clips");
    const Color32 back = At(picture, {0, -600});
    // Half red over the background: red is the mean of 255 and the background's, green and blue
    // are halved. The tolerance of 2 allows for rounding.
    EXPECT_TRUE(IsNear(At(picture, {-200, 0}), {uint8_t((255 + back.r) / 2), uint8_t(back.g / 2), uint8_t(back.b / 2), 255}, 2));
    EXPECT_EQ(At(picture, {100, -100}), blue);
    // The point is 128 left of and 48 above the middle, inside the bar's 130 by 50, but about 137
    // away where the circle's radius is 130.
    EXPECT_EQ(At(picture, {-28, -52}), back); // a corner of the blue bar, beyond the circle
    EXPECT_EQ(At(picture, {-180, -380}), back); // through the star
    // 140 left of the star's middle, so beyond the star but still under the curtain. Black at 0.6
    // leaves 0.4 of the background, less than half.
    EXPECT_LT(At(picture, {-320, -380}).r, back.r / 2);
    EXPECT_EQ(At(picture, {-260, 300}), back); // left of the scroll view
}

TEST_F(PictureTest, MaterialsChangeTheLook)
{
    AddImage("block_r", {-200, 300});
    Image& grey = AddImage("block_r", {0, 300});
    grey.SetMaterial("Grey");
    Image& light = AddImage("Glow", {200, 300});
    light.SetMaterial("Light");
    light.GetNode().SetScale(3);
    Image& flash = AddImage("block_r", {-200, 100});
    flash.SetMaterial("Grey");
    // The image gets a material of its own on the first call and the same one afterwards. Setting
    // flash on the shared Grey would have whitened the other image too.
    Material& own = flash.OwnMaterial();
    own.Set("flash", 1);
    EXPECT_EQ(&own, &flash.OwnMaterial());
    EXPECT_EQ(grey.GetMaterial()->Flash(), 0); // the shared one is as it was

    WriteFile("build/test-materials/materials/Stripes.glsl",
              "uniform vec4 dark;\nvec4 Shade(vec4 color, vec2 uv) { return fract(gl_FragCoord.x / 20) < 0.5 ? color : color * dark; }\n");
    // The shader does not compile, since colour is not declared, and the material below has a mask
    // that does not exist. Both must be reported, and the image drawn nevertheless.
    WriteFile("build/test-materials/materials/Broken.glsl", "vec4 Shade(vec4 color, vec2 uv) { return colour; }\n");
    WriteFile("build/test-materials/materials/Striped.material", "shader Stripes\ndark 0.2 0.2 0.2 1\n");
    WriteFile("build/test-materials/materials/Bad.material", "shader Broken\nmask Sideways\n");
    Resources::Add(New<FolderSource>("build/test-materials"), Resources::Priority::Loose);
    Image& striped = AddImage("", {0, 100});
    striped.GetNode().SetSize({100, 100});
    striped.SetMaterial("Striped");
    std::string said;
    // Set before the bad material is named and kept until the picture is taken, to catch what is
    // said on loading as well as on drawing. The sink holds a reference to said, so it must be
    // replaced before said goes out of scope.
    Log::Sink = [&](LogLevel, std::string_view text) { said += text; };
    Image& bad = AddImage("", {200, 100});
    bad.GetNode().SetSize({100, 100});
    bad.SetMaterial("Bad");
    bad.SetColor({0, 1, 0});

    const Picture picture = Shoot("Materials");
    Log::Sink = Log::ToStandardError;
    EXPECT_NE(said.find("materials/Bad.material:2: mask cannot be \"Sideways\""), said.npos) << said;
    EXPECT_NE(said.find("materials/Broken.glsl: "), said.npos) << said;
    EXPECT_EQ(At(picture, {200, 100}), green); // drawn all the same
    EXPECT_GT(At(picture, {-200, 290}).r, At(picture, {-200, 290}).g + 50);
    EXPECT_TRUE(IsNear(At(picture, {0, 290}), {At(picture, {0, 290}).r, At(picture, {0, 290}).r, At(picture, {0, 290}).r, 255}, 2));
    EXPECT_EQ(At(picture, {-200, 100}), white);
    EXPECT_EQ(At(picture, {200, 300}), white);
    int dark = 0;
    // 0.2 of 255 is 51. Stripes are 10 pixels wide, so 90 columns hold 40 to 50 dark ones,
    // depending on where the first stripe begins.
    for (int x = -45; x < 45; ++x) dark += At(picture, {float(x), 100}) == Color32{51, 51, 51, 255};
    EXPECT_NEAR(dark, 45, 12);
}

TEST_F(PictureTest, SeveralCamerasLookAtTheirLayers)
{
    camera.SetLayers({Layers::Mask({"Default"})});
    const Ref<Node> screen = Node::Create("Screen", world);
    screen->Add<Canvas>();
    Image& panel = AddImage("", {0, 0}, screen);
    panel.GetNode().SetSize({600, 800});
    panel.SetColor({0, 0, 1});

    Camera& front = Node::Create("Front", world)->Add<Camera>();
    front.SetDepth(5);
    front.SetLayers({Layers::Mask({"Front3D"})});
    Image& before = AddImage("block_r", {0, 0});
    before.GetNode().SetScale(3);
    before.GetNode().SetLayer(Layers::Number("Front3D"));

    Camera& corner = Node::Create("Corner", world)->Add<Camera>();
    // Far enough away that the other cameras do not see the sweet put there for this one.
    corner.GetNode().SetPosition({5000, 0});
    corner.SetView({100, 100});
    corner.SetViewport({0.7f, 0.8f, 0.3f, 0.2f});
    corner.SetDepth(6);
    corner.SetBackground({0, 1, 0});
    AddImage("block_y", {5000, 0});

    const Picture picture = Shoot("Cameras", 500, 1000);
    EXPECT_EQ(At(picture, {0, 300}), blue);
    EXPECT_GT(At(picture, {0, 0}).r, 200); // over the canvas, though its sorting layer is lower
    // Of 500 by 1000 pixels the viewport takes x from 350 and y from 800, with y counted upwards.
    // The top right pixel is therefore the corner camera's, while x = 340 is just outside, and
    // (425, 900) is its middle.
    EXPECT_EQ(picture.At(499, 999), green);
    EXPECT_NE(picture.At(340, 999), green);
    EXPECT_GT(picture.At(425, 900).r, 200);

    // Draws this camera alone into a picture of its own size, which it fills whole instead of only
    // its viewport.
    const Picture apart = corner.Shoot(200, 100);
    EXPECT_EQ(apart.width, 200);
    EXPECT_EQ(apart.At(2, 50), green);
    EXPECT_GT(apart.At(100, 50).r, 200);
}

TEST_F(PictureTest, TexturesAreWrittenAtRunTime)
{
    const Ref<Texture> texture = Texture::Create(4, 2);
    texture->SetPixels(std::vector<Color32>{red, green, blue, white, black, black, black, black});
    // A plain image under the textured one at the same place; were the texture not drawn, its
    // colours could not be found there.
    AddImage("", {-100, 0}).GetNode().SetSize({200, 100});
    Image& all = AddImage("", {-100, 0});
    all.SetSprite(Sprite::Create(texture));
    all.GetNode().SetSize({200, 100});
    Image& part = AddImage("", {150, 0});
    // One pixel at 0.02 pixels per unit is 50 units wide. With the pivot in the lower left corner
    // it spans x 150 to 200 and y 0 to 50, so (175, 25) is its middle.
    part.SetSprite(Sprite::Create(texture, {1, 0, 1, 1}, {0, 0}, 0.02f));
    const Picture first = Shoot("Textures");
    // Each texture pixel covers 50 by 50 units, the first one x -200 to -150 and y -50 to 0. The
    // samples lie near the middle of a pixel, away from its neighbours' colours.
    EXPECT_EQ(At(first, {-176, -26}), red); // the first row is the lowest
    EXPECT_EQ(At(first, {-176, 26}), black);
    EXPECT_TRUE(IsNear(At(first, {175, 25}), green));
    // A change after the texture has been drawn must reach the next frame without setting the
    // sprite again.
    texture->SetPixel(0, 0, white);
    EXPECT_EQ(At(Shoot("Textures"), {-176, -26}), white);

    const Picture again = Picture::FromPng(first.ToPng());
    EXPECT_EQ(again.pixels, first.pixels);
    EXPECT_THROW(Picture::FromPng("no picture"), std::runtime_error);
    // x runs from 0 to 3 in a texture 4 wide, and SetPixels wants a colour for each of the 8
    // pixels.
    EXPECT_THROW(texture->SetPixel(4, 0, white), std::out_of_range);
    EXPECT_THROW(texture->SetPixels({}), std::invalid_argument);
}

TEST_F(PictureTest, ParticlesAndTrails)
{
    camera.SetBackground({0.25f, 0.2f, 0.4f});
    Particles& stars = Node::Create("Stars", world)->Add<Particles>();
    stars.SetSprites({Sprite::Named("Spark"), Sprite::Named("Star")});
    stars.SetMaterial("Light");
    stars.SetColor({1, 0.8f, 0.3f});
    stars.SetBurst(40);
    stars.SetRate(60);
    stars.SetSpeed({100, 500});
    stars.SetSize({20, 60});
    stars.Play();
    // The reference outlives the temporary Ref because the world, as parent, keeps the node.
    Node& comet = *Node::Create("Comet", world).Get();
    comet.Add<Trail>().SetColor({1, 0.4f, 0.7f});
    AddImage("block_missile", {0, 0}, comet);

    for (int i = 0; i < 20; ++i)
    {
        comet.SetPosition({-300 + float(i) * 25, -200 + 100 * std::sin(float(i) * 0.3f)});
        Program::Step();
    }
    // 40 at once and 60 a second over 20 steps of a sixtieth make 40 + 20; none may have died yet.
    EXPECT_NEAR(stars.Count(), 60, 2);
    Shoot("Effects");
    stars.Stop();
    // Stop ends the supply, but stars already out live on, so they get 70 steps to fade before
    // none may be left.
    Program::Steps(70);
    EXPECT_FALSE(stars.IsAlive());
}

TEST_F(PictureTest, DamagedArtIsNamedAndTheRestIsDrawn)
{
    const Ref<Sprite> sweet = Sprite::Named("block_r");
    const std::string page = Atlas::PathOf(*sweet);
    // Clears what an earlier run left, so that the folder holds nothing but the one damaged page.
    std::filesystem::remove_all("build/test-damaged");
    WriteFile("build/test-damaged/" + page, "no page");
    const Ref<FolderSource> source = New<FolderSource>("build/test-damaged");
    // Put in as downloaded art, this file is found in place of the real page. The source is kept
    // in a Ref so that it can be removed again, and later readers get the real page back.
    Resources::Add(source, Resources::Priority::Downloaded);
    std::string said;
    Log::Sink = [&](LogLevel, std::string_view text) { said += text; };
    AddImage("block_r", {0, 0});
    Image& unknown = AddImage("NoSuchSweet", {0, 0});
    Image& plain = AddImage("", {200, 0});
    plain.GetNode().SetSize({50, 50});
    plain.SetColor({0, 1, 0});
    const Picture picture = Shoot("Damaged");
    Log::Sink = Log::ToStandardError;
    Resources::Remove(*source);
    EXPECT_FALSE(unknown.GetSprite());
    // The whole text is compared, so each fault must be told exactly once and nothing else said.
    // The missing sprite comes first, though block_r was added before it: a name is looked up at
    // once, a page is read only for drawing.
    EXPECT_EQ(said, "there is no sprite NoSuchSweetblock_r: " + page + " is damaged");
    EXPECT_EQ(At(picture, {200, 0}), green);
}
