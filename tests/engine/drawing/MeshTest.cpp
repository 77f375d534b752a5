/*
 * Draws meshes through a scene with a perspective of its own and checks depth, outlines and the
 * way back from a pixel to a ray. It also checks that frames are drawn only after a change, and
 * that a picture after a move equals one drawn anew. Meshes are put beside the scene's node in the
 * world, not below it.
 */
#include "engine/drawing/Mesh.h"
#include "tests/engine/drawing/Stage.h"

using namespace Engine;

namespace
{

class MeshTest : public Stage
{
protected:
    MeshTest()
    {
        // The scene itself is created by the member's initializer below, which runs before this
        // body and after the stage has made its world.
        scene.GetNode().SetSize({600, 800});
        scene.SetEyeDistance(1000);
        scene.SetFloor(400);
    }

    MeshRenderer& Put(const char* kind, Vector3 place, float size = 1)
    {
        const Ref<Node> node = Node::Create(kind, world);
        node->SetPosition(place);
        node->SetScale(size);
        MeshRenderer& mesh = node->Add<MeshRenderer>();
        mesh.SetMesh(Mesh::Named(kind));
        return mesh;
    }

    MeshScene& scene = Node::Create("Scene", world)->Add<MeshScene>();
};

TEST_F(MeshTest, NearerThingsHideFartherOnesAndAreLarger)
{
    Put("Zaf3_GummyBear_R", {0, 0, 0});
    Put("Zaf3_GummyBear_G", {0, 0, 200}, 3);
    Put("Zaf3_GummyBear_Y", {200, 300, 400}).SetOutline({0, 0, 1}, 6);
    const Picture picture = Shoot("Meshes");
    const Color32 red = At(picture, {0, -10}), green = At(picture, {60, -40}), free = At(picture, {-250, 0});
    EXPECT_GT(red.r, red.g + 60);
    EXPECT_GT(green.g, green.r + 30);
    EXPECT_EQ(free, ToColor32(camera.Background()));

    // With the eye 1000 before the plane z = 0, a point at depth 400 shrinks by 1400 / 1000, so x
    // 200 is seen at about 143 and y 300 at about 214.
    const Vector3 seen = scene.SeenAt({200, 300, 400}); // it seems to lie nearer to the middle
    EXPECT_NEAR(seen.x, 200 / 1.4f, 0.1f);
    EXPECT_NEAR(seen.y, 300 / 1.4f, 0.1f);
    const Color32 yellow = At(picture, seen);
    EXPECT_GT(yellow.r, yellow.b + 60);
    bool hasOutline = false;
    // Walks right from the middle of the bear until past its edge; one pixel of pure blue is
    // enough.
    for (float x = seen.x; x < seen.x + 60; ++x) hasOutline |= At(picture, {x, seen.y}) == Color32(0, 0, 255, 255);
    EXPECT_TRUE(hasOutline);

    const MeshScene::Ray ray = scene.RayAt(camera.WorldToScreen(seen));
    const Vector3 to = Vector3(200, 300, 400) - ray.from;
    // What is left of the way to the bear without its part along the ray is its distance from the
    // ray. This takes the direction to be of length one.
    EXPECT_LT((to - ray.direction * Dot(to, ray.direction)).Length(), 0.5f);
}

TEST_F(MeshTest, DrawsAgainOnlyWhatHasMoved)
{
    MeshRenderer& bear = Put("Zaf3_GummyBear_R", {0, 0, 0});
    Shoot("Rest");
    const auto drawnOf = [](int frames)
    {
        int drawn = 0;
        for (int i = 0; i < frames; ++i)
        {
            Program::Step();
            Program::Draw();
            drawn += Device::LastFrame().isDrawn;
        }
        return drawn;
    };
    // One frame may still be due after the first picture; after that a scene at rest must draw
    // none, and a single turn exactly one.
    EXPECT_LE(drawnOf(10), 1);
    EXPECT_EQ(drawnOf(10), 0);
    bear.GetNode().SetAngle(20);
    EXPECT_EQ(drawnOf(20), 1);
}

TEST_F(MeshTest, WhereNothingHasMovedThePictureStays)
{
    Put("Zaf3_Donut_P", {0, 0, 100});
    Put("Zaf3_Waffle", {150, 200, 300});
    MeshRenderer& bear = Put("Zaf3_GummyBear_R", {40, 60, 0});
    bear.SetOutline({0, 0, 1}, 6);
    Shoot("Before");
    bear.GetNode().SetPosition({-90, -140, 50});
    bear.GetNode().SetAngle(30);
    const Picture moved = Shoot("Moved");
    // Another eye distance shifts everything that is not at depth 0, so going there and back makes
    // the last picture independent of the one after the move. Remains of the bear at its old place
    // would show up as differing pixels.
    scene.SetEyeDistance(1500);
    Shoot("Farther");
    scene.SetEyeDistance(1000);
    const Picture anew = Shoot("Anew");
    int others = 0;
    for (size_t i = 0; i < anew.pixels.size(); ++i)
    {
        const Color32 a = moved.pixels[i], b = anew.pixels[i];
        others += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 6;
    }
    EXPECT_LT(others, 50) << "an edge may fall differently";
}

}
