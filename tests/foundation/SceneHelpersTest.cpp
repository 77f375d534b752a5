/*
 * Checks helpers for scene nodes on a chain of three, Board with Row with Cell, and the trimming
 * of textures. The node tests cover names, layers, bounds, the component currently in play, and
 * the search upwards for a camera. They change and partly destroy the chain, so each gets a new
 * one from the fixture.
 */
#include <gtest/gtest.h>

#include "foundation/spare/SceneObjectExtension.h"
#include "foundation/spare/TextureExtension.h"
#include "foundation/spare/WhiteBoard.h"
#include "foundation/utility/TransformExtension.h"

using namespace Engine;
using namespace Q7NModule::Utility;

namespace
{

struct SceneHelpers : testing::Test
{
    ~SceneHelpers() override { board->DestroyNow(); }
    // Each node takes the one before it as its parent, so the order of the declaration matters.
    Ref<Node> board = Node::Create("Board"), row = Node::Create("Row", board), cell = Node::Create("Cell", row);
};

TEST_F(SceneHelpers, ActOnNodes)
{
    EXPECT_EQ(GetFullName(*cell), "Board/Row/Cell");
    ChangeLayersRecursively(*row, 7);
    EXPECT_EQ(board->Layer(), 0);
    EXPECT_EQ(cell->Layer(), 7);
    ChangeLayersRecursively(*board, "Effects");
    EXPECT_EQ(cell->Layer(), Layers::Number("Effects"));

    cell->SetLocalPosition({3, 4, 5});
    cell->SetScale(2);
    cell->SetAngle(90);
    SetDefault(*cell);
    EXPECT_EQ(cell->LocalPosition(), Vector3());
    EXPECT_EQ(cell->Scale(), Vector3(1, 1, 1));
    EXPECT_EQ(cell->LocalRotation(), Quaternion());

    cell->SetSize({10, 10});
    row->SetScale(2);
    cell->SetPosition({20, 15, 3});
    // The scale of Row doubles the 10 by 10 cell to 20 by 20. Around its centre at (20, 15) this
    // gives a corner at (10, 5).
    EXPECT_EQ(GetBounds(*cell), (Rect{10, 5, 20, 20}));
}

class Curtain : public WhiteBoardComponent<Curtain>
{
    DESCRIBE(Curtain, Component, color)
    int color = 0;
};

TEST_F(SceneHelpers, FindTheOneComponentInPlay)
{
    EXPECT_FALSE(Curtain::Instance());
    Curtain& older = row->Add<Curtain>();
    EXPECT_EQ(Curtain::Instance().Get(), &older);
    Curtain& newer = cell->Add<Curtain>();
    EXPECT_EQ(Curtain::Instance().Get(), &newer);
    EXPECT_EQ(WhiteBoard::Instance().Read("Curtain").Get(), cell.Get());
    // Takes the newer Curtain along. The older one is still on Row but does not come back as the
    // instance.
    cell->DestroyNow();
    EXPECT_FALSE(Curtain::Instance());

    WhiteBoard::Instance().Write("forgotten", *row);
    // Row goes with its parent, and reading its entry then gives nothing, though nobody erased it.
    board->DestroyNow();
    EXPECT_FALSE(WhiteBoard::Instance().Read("forgotten"));
    WhiteBoard::Instance().Erase("unknown");
}

struct Handler : Component, Q7NModule::Core::IHandlerBase
{
    void DoDataExchange() override {}
};

TEST_F(SceneHelpers, FindTheCameraOfTheNearestHandler)
{
    using Q7NModule::Core::FindCameraForObject;
    Camera& far = board->Add<Camera>();
    // Board has a camera, but without a handler on the way up it is not found.
    EXPECT_EQ(FindCameraForObject(*cell), nullptr);
    board->Add<Handler>();
    // The nearest handler is passed over as long as no camera lies below it, and the search goes
    // on to Board.
    row->Add<Handler>(); // has no camera below it
    EXPECT_EQ(FindCameraForObject(*cell), &far);
    Camera& near = Node::Create("Camera", row)->Add<Camera>();
    EXPECT_EQ(FindCameraForObject(*cell), &near);
}

TEST(TextureExtension, TrimsToTheVisiblePixels)
{
    using Q7NModule::Utility::Trim;
    const auto texture = Texture::Create(16, 16);
    texture->SetPixels(std::vector(256, Color32{9, 9, 9, 0}));
    // With no visible pixel at all, one pixel is left and not an empty texture.
    EXPECT_EQ(Trim(*texture)->Width() * Trim(*texture)->Height(), 1);
    texture->SetPixel(3, 9, {1, 2, 3, 4});
    texture->SetPixel(5, 2, {5, 6, 7, 255});
    const auto trimmed = Trim(*texture);
    // The visible pixels span columns 3 to 5 and rows 2 to 9, which makes 3 by 8, and (3, 9) moves
    // to (0, 7). An alpha of 4 is enough to count as visible.
    EXPECT_EQ(trimmed->Width(), 3);
    EXPECT_EQ(trimmed->Height(), 8);
    EXPECT_EQ(trimmed->Pixel(0, 7), (Color32{1, 2, 3, 4}));
    EXPECT_EQ(trimmed->Pixel(2, 0), (Color32{5, 6, 7, 255}));
}

}
