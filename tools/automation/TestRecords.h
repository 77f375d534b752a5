#pragma once

#include "engine/core/Event.h"
#include "engine/core/OrderedList.h"
#include "engine/scene/Component.h"
#include "tools/automation/TestSteps.h"

namespace TestRecorder
{

// Taps that were recorded once, in assets/TestRecord/, run again as a test.

enum class StepType { Click, Func };

/// A tap on a control or on a thing in a level, by its node's path, or the call of one of the TestSteps.
struct TestRecordStep
{
    DESCRIBE_RECORD(TestRecordStep, second, objectPath, preDesignedFunc)
    float second = 0; // to wait before it, once the page is there
    std::string objectPath, preDesignedFunc;

    StepType Type() const { return objectPath.empty() ? StepType::Func : StepType::Click; }
    std::string ToString() const;
};

struct TestRecord
{
    DESCRIBE_RECORD(TestRecord, testName, testDescription, steps)
    std::string testName, testDescription;
    std::vector<TestRecordStep> steps;

    static std::vector<std::string> Names();
    static TestRecord Named(std::string_view name); // throws JsonError when there is none
};

NAMED_ENUM(TestResult, Pass, Fail, Aborted)

struct TestReport
{
    DESCRIBE_RECORD(TestReport, testName, description, result, stepReports)
    std::string testName, description;
    TestResult result = TestResult::Fail;
    std::vector<StepReport> stepReports; // two for each step: what it does, and how that went

    std::string ToString() const;
};

/// Plays one record at a time, with a finger on the glass.
class TestRecordPlayer : public Engine::Object
{
public:
    Engine::Event<> OnStart, OnAbort;
    Engine::Event<const TestRecordStep&, const StepReport&> OnExecuteStep; // it is done, or has failed
    Engine::Event<TestResult> OnEnd;

    /// The first step that fails ends it. While another one runs it is refused, as aborted.
    Engine::Task<TestReport> Play(TestRecord record);
    bool IsPlaying() const { return isPlaying; }
    void Abort();

private:
    Engine::Task<StepReport> Execute(TestRecordStep step, Engine::Cancellation::Token token);

    bool isPlaying = false;
    Engine::Cancellation run;
};

/// Writes down what is tapped while it records.
class TestRecordWriter : public Engine::Component
{
    DESCRIBE(TestRecordWriter, Component)

public:
    static TestRecordWriter& CreateOne(); // outlives the change of scenes

    Engine::Event<> OnStartRecording, OnEndRecording;
    Engine::Event<const TestRecordStep&> OnRecord; // each tap and each call

    bool IsRecording() const { return isRecording; }
    void Start(); // anew, unless it does already
    std::vector<TestRecordStep> Stop();
    Engine::Task<std::vector<TestRecordStep>> WaitUntilTestEnd(); // what was recorded, as soon as it is stopped
    void RecordPreDesignedFunc(std::string name) { Add({}, std::move(name)); }
    void RenewLastInputTime(); // the next step does not wait for what was before

protected:
    void OnUpdate() override;

private:
    void Add(std::string path, std::string function);

    std::vector<TestRecordStep> steps;
    std::string pressed; // the control under the finger
    bool isRecording = false;
    double lastInput = 0;
};

}
