/*
 * Follows events from SubjectManager to listeners, which are found by the event interfaces they
 * implement. Each listener appends its name and the event to one shared string, so a comparison
 * shows who was called and in what order. The fixture's references own the listeners; the hub
 * doesn't keep them alive, so dropping a reference is a way to leave.
 */
#include <gtest/gtest.h>

#include "foundation/utility/SubjectManager.h"
#include "tests/Ground.h"

using namespace Engine;
using namespace Q7NModule::Vessimer;

namespace
{

struct IMoved : ISubjectEvent
{
    virtual void OnMoved(int by) = 0;
};
struct IStopped : ISubjectEvent
{
    virtual void OnStopped() = 0;
};
struct IStoppedHard : IStopped
{
    virtual void OnStoppedHard() = 0;
};

struct Listener : Object, IMoved, IStoppedHard
{
    explicit Listener(std::string name, std::string& heard) : name(std::move(name)), heard(heard) {}
    void OnMoved(int by) override
    {
        heard += name + std::to_string(by);
        if (reaction) reaction();
    }
    void OnStopped() override { heard += name + "s"; }
    void OnStoppedHard() override { heard += name + "h"; }

    std::string name;
    std::string& heard;
    // Runs inside OnMoved, after the call has been noted, so a test can change the hub in the
    // middle of a Send.
    std::function<void()> reaction;
};

struct SubjectManagerTest : testing::Test
{
    std::string Move(int by)
    {
        heard.clear();
        hub.Send(&IMoved::OnMoved, by);
        return heard;
    }

    SubjectManager hub;
    std::string heard;
    Ref<Listener> a = New<Listener>("a", heard), b = New<Listener>("b", heard), c = New<Listener>("c", heard),
                  d = New<Listener>("d", heard);
};

TEST_F(SubjectManagerTest, FindsEveryEventInterfaceOfAListener)
{
    EXPECT_TRUE(hub.GetSubject<IMoved>().empty());
    hub.SubscribeSubjects(*a);
    // Subscribing twice must not make a hear twice; unsubscribing twice below is harmless as well.
    hub.SubscribeSubjects(*a);
    hub.SubscribeSubjectSpecific<IStopped>(*b);
    EXPECT_EQ(Move(3), "a3");
    hub.Send(&IStopped::OnStopped);
    hub.Send(&IStoppedHard::OnStoppedHard);
    // b was subscribed for IStopped alone, so it hears the second event but not OnStoppedHard,
    // although it implements that too.
    EXPECT_EQ(heard, "a3asbsah");

    hub.UnsubscribeSubjects(*a);
    hub.UnsubscribeSubjects(*a);
    EXPECT_EQ(Move(1), "");
    EXPECT_EQ(hub.GetSubject<IStopped>(), std::vector<IStopped*>{b.Get()});
}

TEST_F(SubjectManagerTest, ANewListenerTakesThePlaceThatCameFree)
{
    for (Listener* listener : {a.Get(), b.Get(), c.Get()}) hub.SubscribeSubjects(*listener);
    hub.UnsubscribeSubjects(*b);
    hub.SubscribeSubjects(*d);
    // d was added last but is called second, in the place b left.
    EXPECT_EQ(Move(1), "a1d1c1");

    d = nullptr; // gone without a word
    EXPECT_EQ(Move(1), "a1c1");
    hub.SubscribeSubjects(*b);
    EXPECT_EQ(Move(1), "a1b1c1");
}

TEST_F(SubjectManagerTest, ListenersMayComeAndGoAndFailDuringAnEvent)
{
    const ExpectedFailure expected("on purpose");
    for (Listener* listener : {a.Get(), b.Get(), c.Get()}) hub.SubscribeSubjects(*listener);
    a->reaction = [&]
    {
        hub.UnsubscribeSubjects(*b);
        hub.SubscribeSubjects(*d);
        // The running lambda is a member of a, so the sender has to hold the object until the call
        // has unwound.
        a = nullptr; // its last owner lets go during its own call
        throw std::runtime_error("on purpose");
    };
    // b left before its turn, d joined too late for this event, and the exception didn't keep c
    // from being called.
    EXPECT_EQ(Move(1), "a1c1");
    EXPECT_EQ(Move(2), "d2c2"); // in the place that came free

    auto publisher = std::make_unique<SubjectManager>();
    publisher->SubscribeSubjects(*c);
    publisher->SubscribeSubjects(*d);
    // The hub is destroyed during its own Send, yet d must still hear the event.
    c->reaction = [&] { publisher = nullptr; };
    heard.clear();
    publisher->Send(&IMoved::OnMoved, 4);
    EXPECT_EQ(heard, "c4d4");
}

}
