/*
 * Tests calling marked operations by name, listing static fields, and noticing a program that
 * hangs. The first two work on what Safe describes and registers about itself. Watchdog is tested
 * with a detector that only notes its calls, and the local detector with real time, a
 * worker-independent busy wait and a file that carries the stack trace over to the next detector.
 */
#include "tests/foundation/FoundationTest.h"

#include "engine/core/Program.h"
#include "foundation/spare/PrivateInvoker.h"
#include "foundation/spare/StaticFieldNamesInClass.h"
#include "foundation/utility/Watchdog.h"
#include "tests/Ground.h"

#include <thread>

using namespace Engine;
using Orlath::Watchdog;
using Q7NModule::Utility::PrivateInvoker;

namespace
{

class Tools : public FoundationTest
{};

class Safe : public Object
{
    DESCRIBE(Safe, void, Doors, Open, Count, Sum, Maker, Fail)

    static constexpr int Doors = 2;
    static inline std::string Maker;
    bool Open(int code) { return code == 42; }
    int Count() const { return 3; }
    static int Sum(int a, int b) { return a + b; }
    void Fail() { throw std::runtime_error("jammed"); }
};
// Open is callable only as "unlock", Sum and Fail under their own names. Count is described but
// not marked, so the invoker must not find it.
REGISTER(Safe, {"UnitTestable", "Open", "unlock"}, {"UnitTestable", "Sum"}, {"UnitTestable", "Fail"})

TEST_F(Tools, CallMarkedPrivateOperations)
{
    const ExpectedFailure expected[]{"invalid_argument", "jammed", "NullReference"};
    const auto safe = New<Safe>();
    EXPECT_EQ(PrivateInvoker::Invoke(safe, "unlock", {"42"}), Json(true));
    EXPECT_EQ(PrivateInvoker::InvokeStatic<Safe>("Sum", {"2", "3"}), Json(5));
    EXPECT_EQ(said, "");

    // Each fault gives a null result and a message instead of an exception, even when the
    // operation itself throws. A static operation isn't found through an object, nor, below, an
    // ordinary one through the class.
    const std::tuple<const char*, std::vector<std::string>, const char*> faults[] = {
        {"Open", {"42"}, "Method with identifier 'Open' not found in Safe."},
        {"Count", {}, "Method with identifier 'Count' not found in Safe."},
        {"Sum", {"2", "3"}, "Method with identifier 'Sum' not found in Safe."},
        {"unlock", {}, "Open takes 1 arguments, not 0"},
        {"Fail", {}, "jammed"}};
    for (const auto& [identifier, arguments, why] : faults)
    {
        EXPECT_TRUE(PrivateInvoker::Invoke(safe, identifier, arguments).is_null());
        EXPECT_TRUE(Said(why)) << identifier;
    }
    EXPECT_TRUE(PrivateInvoker::InvokeStatic<Safe>("unlock", {"42"}).is_null());
    EXPECT_TRUE(Said("Static method with identifier 'unlock' not found in Safe."));
    EXPECT_TRUE(PrivateInvoker::Invoke(nullptr, "unlock").is_null());
    EXPECT_NE(said, "");
}

TEST_F(Tools, ListTheStaticFieldsOfAClass)
{
    // Sum is static too but is a function, so it isn't listed.
    EXPECT_EQ(Q7NModule::Utility::StaticFieldNamesInClass(DescriptionOf<Safe>()).fieldNames, (std::vector<std::string>{"Doors", "Maker"}));
}

TEST_F(Tools, WatchdogPassesItsTimeoutOn)
{
    struct Detector : HangDetector
    {
        explicit Detector(std::string& heard) : heard(heard) {}
        void Start(int64_t timeout) override { heard += fmt::format("start {};", timeout); }
        void SetTimeout(int64_t timeout) override { heard += fmt::format("set {};", timeout); }
        std::string Stacktrace() override { return ""; }
        std::string& heard;
    };
    std::string heard, stacktrace;
    EXPECT_EQ(Watchdog::Timeout(), 0);
    EXPECT_TRUE(Said("[Watchdog] Not started."));
    EXPECT_FALSE(Watchdog::TryGetStacktrace(stacktrace));
    Watchdog::Start(std::make_unique<Detector>(heard));
    EXPECT_TRUE(Said("[Watchdog] ANR Watchdog started."));
    // A second start is ignored; the first detector stays and goes on hearing the changes below.
    Watchdog::Start(nullptr);
    // Too close to the 9 seconds already set to be passed on, so the detector hears only of 9500.
    Watchdog::SetTimeout(9.005f);
    Watchdog::SetTimeout(9.5f);
    EXPECT_TRUE(Said("[Watchdog] Timeout set to 9.50s"));
    EXPECT_EQ(heard, "start 9000;set 9500;");
    EXPECT_EQ(Watchdog::Timeout(), 9.5f);
    EXPECT_FALSE(Watchdog::TryGetStacktrace(stacktrace));
}

TEST_F(Tools, AHangIsKnownAfterTheNextStart)
{
    {
        const auto detector = HangDetector::Local(folder / "hang.txt");
        detector->Start(100);
        // 40 rounds of 10 ms last at least 400 ms, four times the timeout, so silence here proves
        // that both Step and StillHere count as signs of life.
        for (int i = 0; i < 40; ++i)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            i < 20 ? Program::Step() : HangDetector::StillHere(); // its window is minimised
        }
        EXPECT_EQ(detector->Stacktrace(), "");
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        // Nothing signals any more, so the hang must be found; the 10 seconds only keep a failing
        // test from waiting forever.
        while (detector->Stacktrace().empty() && std::chrono::steady_clock::now() < end)
        {}
        EXPECT_NE(detector->Stacktrace(), "");
    }
    // The first detector to ask takes the trace from the file, so the next one finds nothing.
    EXPECT_NE(HangDetector::Local(folder / "hang.txt")->Stacktrace(), "");
    EXPECT_EQ(HangDetector::Local(folder / "hang.txt")->Stacktrace(), "");
}

}
