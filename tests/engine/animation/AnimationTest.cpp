/*
 * Plays small animations written as XML and compares nodes, members and waiting tasks with values
 * worked out from the keys. The fixture writes its files into the test's folder and offers them as
 * a resource source, so that templates load by name as in the game. Time moves only through
 * Program::Steps, with 60 frames to a second, and Program::Step, which takes seconds.
 */
#include <gtest/gtest.h>

#include "engine/animation/Animation.h"
#include "engine/core/Log.h"
#include "engine/core/Program.h"
#include "engine/scene/Template.h"
#include "engine/store/Folders.h"
#include "tests/Ground.h"

using namespace Engine;

namespace
{

class Door : public Component
{
    DESCRIBE(Door, Component, light, animator, OnOpened)

public:
    float light = 0;
    // The pattern written with 1 gives "01knock", the trigger that Knock sets and a state in
    // Door.xml.
    Animator animator{"open", Stages("{:02}knock", 1, 1)};
    int opened = 0;

private:
    // Adds instead of assigning, so that an event that came twice would show as 4 instead of 2.
    void OnOpened(int count) { opened += count; }
};
REGISTER(Door)

class AnimationTest : public testing::Test
{
protected:
    AnimationTest()
    {
        // "open" gives no length and gets 0.5 from its last key. "shut" has a way only from
        // "wide", which the tests use to see a trigger wait.
        WriteFile(folder / "animations/Door.xml", R"xml(
<animator start="closed">
  <state name="closed" length="1" loop="true"><track set="Door.light">0: 0</track></state>
  <state name="open" next="wide">
    <track path="Leaf" set="angle">0: 0; 0.5: 90</track>
    <track set="Door.light" ease="InQuad">0: 0; 0.5: 1</track>
    <event at="0.5" call="OnOpened(2)"/>
  </state>
  <state name="wide" length="0.1"/>
  <state name="01knock" length="0.2"><event at="0.1" call="Knocked"/></state>
  <go on="shut" from="wide" to="closed" fade="0.2"/>
</animator>)xml");
        WriteFile(folder / "templates/Door.xml", R"(<node><Door animator="."/><Animation file="Door"/><node name="Leaf"/></node>)");
        WriteFile(folder / "templates/BadDoor.xml", R"(<node><Door/><Animation file="Gate"/></node>)");
        Resources::Add(source, Resources::Priority::Loose);
        Log::Sink = [this](LogLevel, std::string_view text) { said += text; };
    }
    ~AnimationTest() override
    {
        // The sink holds a pointer to this fixture, so it must go before the fixture does.
        Log::Sink = Log::ToStandardError;
        Resources::Remove(*source);
    }

    // Declared before source, whose initializer uses it.
    std::filesystem::path folder = Ground::Folder() / "animations";
    Ref<ResourceSource> source = New<FolderSource>(folder);
    std::string said;
};

// The coroutine keeps its own Ref to the door while it waits, but log is a bare pointer and must
// outlive it. "01knock" has no event "Answered", so the second wait ends with the state.
Task<> Knock(Ref<Door> door, std::string* log)
{
    door->animator->SetTrigger("01knock");
    co_await door->animator->Event("Knocked");
    *log += "knocked ";
    co_await door->animator->Event("Answered");
    *log += "gave up ";
}

TEST_F(AnimationTest, NobodyWaitsForAStateThatWasSwitchedOff)
{
    const Ref<Node> node = Template::Named("Door")->Make();
    Animation& animation = *node->Get<Animation>();
    animation.SetTrigger("open");
    const Task<> opened = animation.StateEnded();
    Program::Steps(5);
    EXPECT_FALSE(opened.IsDone());
    node->SetActive(false);
    Program::Steps(1);
    EXPECT_TRUE(opened.IsDone());
    // A wait that begins while the node is off is over at once, too.
    EXPECT_TRUE(animation.StateEnded().IsDone());
    node->DestroyNow();
}

TEST_F(AnimationTest, PlaysStatesCallsEventsAndTellsWhoWaits)
{
    const Ref<Node> node = Template::Named("Door")->Make();
    Template::Named("Door")->Check();
    EXPECT_EQ(Template::TakeProblems(), std::vector<std::string>());
    const Ref<Door> door(node->Get<Door>());
    Animation& animation = *door->animator;
    EXPECT_EQ(animation.State(), "closed");
    animation.SetTrigger("shut"); // waits until a state has a way for it
    animation.SetTrigger("open");
    // 15 frames are 0.25 seconds, half of "open": the leaf is at 45 degrees, and the light, eased
    // by the square, at 0.5 * 0.5 = 0.25.
    Program::Steps(15);
    EXPECT_NEAR(node->Find("Leaf")->Angle(), 45, 2);
    EXPECT_NEAR(door->light, 0.25f, 0.05f);
    EXPECT_FLOAT_EQ(animation.StateLength(), 0.5f);
    // Now 32 frames, about 0.53 seconds, have passed. The event at 0.5 has come, "wide" has
    // followed, and the waiting "shut" has led on to "closed". The state changes at once, while
    // the light still fades for 0.2 seconds.
    Program::Steps(17);
    EXPECT_EQ(door->opened, 2);
    EXPECT_EQ(animation.State(), "closed");
    EXPECT_GT(door->light, 0.5f); // the change is smooth
    Program::Steps(14);
    EXPECT_EQ(door->light, 0);

    std::string log;
    Knock(door, &log).Start();
    // 8 frames are 0.13 seconds, past "Knocked" at 0.1; 16 are 0.27, past the end of the state at
    // 0.2.
    Program::Steps(8);
    EXPECT_EQ(log, "knocked ");
    Program::Steps(8);
    EXPECT_EQ(log, "knocked gave up ");
    EXPECT_NE(said.find("01knock ended without Answered"), std::string::npos);
    EXPECT_THROW(animation.SetTrigger("fly"), std::invalid_argument);
    node->DestroyNow();
}

TEST_F(AnimationTest, AMissingFileOrTriggerIsFoundByTheCheck)
{
    Template::Named("BadDoor")->Check();
    const std::vector<std::string> problems = Template::TakeProblems();
    // Ends the test here on another count, as the lines below index both entries.
    ASSERT_EQ(problems.size(), 2u);
    EXPECT_EQ(problems[0], "templates/BadDoor.xml:1: file cannot be \"Gate\"");
    EXPECT_EQ(problems[1], "templates/BadDoor: Node: Door.animator: no animation is given");
}

TEST(AnimatedPartsTest, EachPartHasItsOwnStatesAndEvents)
{
    const Ref<Node> bird = Node::Create("Bird"), wing = Node::Create("Wing", bird), tail = Node::Create("Tail", bird);
    Animation& animation = bird->Add<Animation>();
    animation.SetFile(AnimatorFile::Read(R"(<animator>
      <state name="sit"/><state name="hop" next="sit"><track set="y">0: 0; 1: 100</track></state>
      <part><state name="rest"/><state name="flap"><track path="Wing, Tail" set="x">0: 0; 2: 20</track><event at="1.5" call="Up"/></state></part>
    </animator>)",
                                         "Bird"));
    animation.SetTrigger("flap");
    const Task<> up = animation.Event("Up");
    Program::Step(0.5f);
    animation.SetTrigger("hop");
    Program::Step(0.5f);
    // "flap" has run for 1 second, which gives x = 10, and "hop" for 0.5, which lifts the bird to
    // 50. The wing's position includes that of its parent.
    EXPECT_EQ(wing->Position(), Vector3(10, 50));
    EXPECT_EQ(tail->Position(), wing->Position());
    EXPECT_FALSE(up.IsDone());
    // "hop" is past its end at 1 and has gone on to "sit"; "flap" is at 1.75, after its event at
    // 1.5 but before its end at 2.
    Program::Step(0.75f);
    EXPECT_TRUE(up.IsDone());
    EXPECT_EQ(animation.State(), "sit");
    EXPECT_EQ(animation.State(1), "flap");
    bird->DestroyNow();
}

}
