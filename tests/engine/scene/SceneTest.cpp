/*
 * Checks the life of nodes and components, the placing of rectangles, and trees and scenes made
 * from templates. Lamp writes each call it gets into the shared string calls, which Calls()
 * returns and empties, so a test compares only what has happened since it last asked. TemplateTest
 * writes its templates to a folder, adds that folder to Resources and silences the log, and undoes
 * the latter two when it ends.
 */
#include <gtest/gtest.h>

#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/core/Program.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/store/Folders.h"
#include "tests/Ground.h"

using namespace Engine;

namespace
{

std::string calls;

class Lamp : public Component
{
    // Templates reach the members named here: next="Left" fills next, while a name that is not
    // among them is reported, as in "Lamp has no colour".
    DESCRIBE(Lamp, Component, brightness, next, colours, shades, roots, OnClick)

public:
    struct Shade
    {
        DESCRIBE_RECORD(Shade, theme, holder)
        std::string theme;
        Weak<Node> holder;
    };

    int brightness = 1;
    Weak<Lamp> next;
    std::vector<int> colours;
    std::vector<Shade> shades;
    std::vector<Weak<Node>> roots;
    bool breaks = false;
    void OnClick() {}

protected:
    void OnCreated() override { Say("created"); }
    void OnEnabled() override
    {
        Say("enabled");
        if (breaks) throw std::runtime_error("broken lamp");
    }
    void OnStarted() override { Say("started"); }
    void OnUpdate() override { Say("update"); }
    void OnDisabled() override { Say("disabled"); }
    void OnDestroyed() override { Say("destroyed"); }
    void Say(const char* what) { calls += fmt::format("{}:{} ", GetNode().Name(), what); }
};
REGISTER(Lamp)

std::string Calls() { return std::exchange(calls, {}); }

TEST(Scene, LifeCycle)
{
    const Ref<Node> a = Node::Create("a");
    a->SetActive(false);
    const Ref<Node> b = Node::Create("b", a);
    a->Add<Lamp>();
    b->Add<Lamp>();
    EXPECT_EQ(Calls(), "");
    a->SetActive(true);
    // Creation waits until the tree is active, and a node's component is told before those of its
    // children.
    EXPECT_EQ(Calls(), "a:created a:enabled b:created b:enabled ");
    Program::Step();
    Program::Step();
    EXPECT_EQ(Calls(), "a:started a:update b:started b:update a:update b:update ");
    b->Get<Lamp>()->SetEnabled(false);
    a->SetActive(false);
    a->SetActive(true);
    // b was switched off by itself, so it hears nothing when its parent goes off and on again. a
    // is not started a second time.
    EXPECT_EQ(Calls(), "b:disabled a:disabled a:enabled ");
    const Weak<Node> watched = b;
    a->Destroy();
    // Destroy takes effect during the next step: a gets one more update and then goes, its child
    // destroyed before it.
    EXPECT_TRUE(watched);
    Program::Step();
    EXPECT_FALSE(watched);
    EXPECT_EQ(Calls(), "a:update a:disabled b:destroyed a:destroyed ");
}

/// An operation may come back to it from a wait that knew nothing of it.
TEST(Scene, WhoAsksADestroyedComponentHowLongToWaitHearsThatItIsOver)
{
    const Ref<Node> node = Node::Create("a");
    const Ref<Lamp> lamp(&node->Add<Lamp>());
    node->DestroyNow();
    EXPECT_TRUE(lamp.Get()->WhileEnabled().IsCancelled() && lamp.Get()->WhileInUse().IsCancelled());
    Calls();
}

TEST(Scene, PlacesAndRectangles)
{
    const Ref<Node> panel = Node::Create("panel");
    panel->SetPosition({10, 20, 0});
    panel->SetSize({100, 50});
    panel->SetScale(2);
    const Ref<Node> corner = Node::Create("corner", panel);
    corner->SetAnchors({1, 1}, {1, 1});
    // The corner is half the size away from the panel's middle, doubled by the scale: 10 + 50 * 2
    // = 110 and 20 + 25 * 2 = 70.
    EXPECT_EQ(corner->Position(), Vector3(110, 70, 0));
    const Ref<Node> filling = Node::Create("filling", panel);
    // The margins go left, bottom, right, top. In a panel of 100 by 50 that leaves x from -40 to
    // 30 and y from -25 to 20: a size of 70 by 45 around (-5, -2.5).
    filling->Stretch(10, 0, 20, 5);
    EXPECT_EQ(filling->Size(), Vector2(70, 45));
    EXPECT_EQ(filling->LocalPosition(), Vector3(-5, -2.5f, 0));
    panel->SetSize({200, 50});
    EXPECT_EQ(filling->Size(), Vector2(170, 45));
    EXPECT_EQ(corner->Position().x, 210);

    panel->SetAngle(90);
    const Vector3 before = corner->Position();
    // Leaving the parent keeps place, angle and scale in the world, so the corner takes over the
    // panel's 90 degrees and its scale of 2.
    corner->SetParent(nullptr);
    EXPECT_LT(Distance(corner->Position(), before), 1e-3f);
    EXPECT_NEAR(corner->Angle(), 90, 1e-3);
    EXPECT_EQ(corner->Scale().x, 2);
    EXPECT_THROW(panel->SetParent(filling), std::invalid_argument);
    panel->DestroyNow();
}

class TemplateTest : public testing::Test
{
protected:
    TemplateTest()
    {
        // In braces stand a place's name and its default: whoever uses the template may give light
        // or lamp, else they are 7 and Lamp.
        WriteFile(folder / "templates/LampBase.xml",
                  R"(<node size="10 20"><component class="{lamp:Lamp}" brightness="{light:7}"/><node name="Foot" pos="0 -10"/></node>)");
        WriteFile(folder / "templates/sub/Street.xml", R"(
<node>
  <Lamp next="Left" colours="1, 2" roots="Left, Left/Foot"><shades theme="dark" holder="Left"/><shades theme="light"/></Lamp>
  <node name="Left" use="LampBase" anchor="left" light="9"><node name="Foot" scale="3"/><node name="New"/></node>
</node>)");
        WriteFile(folder / "templates/Wrong.xml", R"(<node size="wide">
  <Lantern/>
  <Lamp brightness="very" colour="1" next="Nowhere"/>
  <node use="LampBase" shade="1" lamp="Candle"/><node use="Wrong"/>
</node>)");
        Resources::Add(source, Resources::Priority::Loose);
        Log::Sink = {};
    }
    ~TemplateTest() override
    {
        Log::Sink = Log::ToStandardError;
        Resources::Remove(*source);
    }

    std::filesystem::path folder = Ground::Folder() / "templates";
    Ref<ResourceSource> source = New<FolderSource>(folder);
};

TEST_F(TemplateTest, MakesTreesAndNamesWhatIsWrong)
{
    const Ref<Node> street = Template::Named("Street")->Make();
    EXPECT_EQ(Template::TakeProblems(), std::vector<std::string>());
    const Lamp& lamp = *street->Get<Lamp>();
    Node& left = *street->Find("Left");
    EXPECT_EQ(lamp.next->brightness, 9);
    EXPECT_EQ(&lamp.next->GetNode(), &left);
    EXPECT_EQ(lamp.colours, (std::vector{1, 2}));
    EXPECT_EQ(lamp.shades.at(0).holder.IfAlive(), &left);
    EXPECT_EQ(lamp.shades.at(1).theme, "light");
    EXPECT_EQ(lamp.roots.at(1).IfAlive(), left.Find("Foot"));
    // The Foot given in Street is laid over the one in LampBase: the scale comes from the first,
    // the -10 from the second, and with New there are two children, not three.
    EXPECT_EQ(left.Find("Foot")->Scale().x, 3);
    EXPECT_EQ(left.Find("Foot")->LocalPosition().y, -10);
    EXPECT_EQ(left.ChildCount(), 2);

    left.Get<Lamp>()->brightness = 50;
    const Ref<Node> copy = street->Copy();
    EXPECT_EQ(copy->Get<Lamp>()->next->brightness, 50);
    // References within the tree lead to the copy's own nodes, not back to the original's.
    EXPECT_EQ(copy->Get<Lamp>()->shades.at(0).holder.IfAlive(), copy->Find("Left"));

    const Ref<Node> wrong = Template::Named("Wrong")->Make();
    EXPECT_TRUE(wrong->Get<Lamp>());
    const std::vector<std::string> expected = {
        "templates/Wrong.xml:1: size cannot be \"wide\"",         "templates/Wrong.xml:2: there is no component Lantern",
        "templates/Wrong.xml:3: brightness cannot be \"very\"",   "templates/Wrong.xml:3: Lamp has no colour",
        "templates/Wrong.xml:4: LampBase has no place for shade", "templates/LampBase.xml:1: there is no component Candle",
    };
    std::vector<std::string> problems = Template::TakeProblems();
    for (const std::string& problem : expected) EXPECT_NE(std::ranges::find(problems, problem), problems.end()) << problem;
    // A reference may name a node that comes further down, so it is resolved after the rest and
    // its problem comes last.
    EXPECT_EQ(problems.back(), "templates/Wrong.xml:3: next: Nowhere leads to nothing");
    for (const auto& node : {street, copy, wrong}) node->DestroyNow();
}

TEST_F(TemplateTest, LoadsScenesWhenTheyMayComeIn)
{
    const Ref<Node> kept = Node::Create("kept"), lost = Node::Create("lost");
    Scenes::Keep(*kept);
    const Ref<SceneLoad> load = Scenes::Load("Street");
    load->SetActivationAllowed(false);
    Program::Steps(5);
    // Loading halts at 0.9 and leaves the old scene alone until activation is allowed; then lost
    // goes with that scene and kept stays.
    EXPECT_EQ(load->Progress(), 0.9f);
    EXPECT_TRUE(lost);
    load->SetActivationAllowed(true);
    Program::Steps(2);
    EXPECT_TRUE(load->WhenLoaded().IsDone() || load->Progress() == 1);
    EXPECT_EQ(Scenes::Active().Name(), "Street");
    EXPECT_TRUE(Scenes::Active().Root().GetBelow<Lamp>());
    EXPECT_FALSE(lost);
    EXPECT_TRUE(kept && kept->IsActive());
    kept->DestroyNow();
}

}
