/*
 * Records a tester's clicks as steps with delays, keeps them as JSON and plays them back with a
 * report. TestRecordWriter turns touches into node paths, and TestRecordPlayer waits out each
 * delay, finds the node again by its path and taps it, or calls a function registered by name.
 * Both use the same search for what lies under a finger, so a recorded path and a played tap agree
 * on what was hit. The panel at the end joins the two: one shared player, and one writer that is
 * made when first needed.
 */
#include "tools/automation/TestRecords.h"

#include "engine/drawing/Canvas.h"
#include "engine/input/Input.h"
#include "engine/interface/Button.h"
#include "engine/physics/Collider.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "game/app/SwitchSceneManager.h"
#include "game/lobby/CheatElements.h"
#include "game/ui/MessageBoxAnim.h"
#include "tools/automation/FindNode.h"
#include "ui_framework/makers/FennixManager.h"

using namespace Engine;

namespace TestRecorder
{

using Q7NModule::Fennix::FennixManager, Q7NModule::Fennix::FennixObject, Q7NModule::Fennix::PanelButton;

REGISTER(TestRecordWriter)

static constexpr std::string_view recordFolder = "TestRecord/", recordEnding = ".json";

std::string TestRecordStep::ToString() const { return Type() == StepType::Click ? "Click " + objectPath : "Func " + preDesignedFunc; }

std::vector<std::string> TestRecord::Names()
{
    std::vector<std::string> names;
    // The folder is asked for without its slash, but the paths are cut with it:
    // "TestRecord/new1.json" has 20 characters, less 11 for the folder and 5 for the ending leaves
    // "new1". A name with "_result" anywhere in it is skipped.
    for (const std::string& path : Resources::List(recordFolder.substr(0, recordFolder.size() - 1)))
        if (path.ends_with(recordEnding) && path.find("_result") == path.npos) // reports may lie beside them
            names.push_back(path.substr(recordFolder.size(), path.size() - recordFolder.size() - recordEnding.size()));
    return names;
}

TestRecord TestRecord::Named(std::string_view name)
{
    TestRecord record;
    FromJson(record, ParseJson(Resources::ReadText(fmt::format("{}{}{}", recordFolder, name, recordEnding))));
    return record;
}

std::string TestReport::ToString() const
{
    std::string text =
        fmt::format("테스트 이름 : {}\n테스트 설명 : {}\n테스트 결과 : {}\n테스트 진행과정 :\n", testName, description, NameOf(result));
    // An Execute entry opens a step with one tab, and its outcome follows with two, so the text
    // reads as pairs.
    for (const StepReport& step : stepReports)
        if (step.result == StepResult::Execute) text += fmt::format("\tExecute >> {}\n", step.comment);
        else if (step.comment.empty()) text += fmt::format("\t\t{0}\n", NameOf(step.result));
        else text += fmt::format("\t\t{0} :: {1}\n", NameOf(step.result), step.comment);
    return text;
}

// ---- the player

static const Node* FindActive(std::string_view path)
{
    const Node* const node = FindNode(path);
    return node && node->IsActive() ? node : nullptr;
}

// The centre of the node goes through the camera that draws it: that of the canvas above it, or
// the main camera for things in the level.
static Vector2 OnScreen(const Node& node)
{
    const Canvas* const canvas = node.GetAbove<Canvas>();
    return (canvas ? canvas->GetCamera() : Camera::Main())->WorldToScreen(node.ToWorld(node.LocalRect().Center()));
}

/// What a finger here would reach: a place on the interface, or where there is none a thing in the level.
static const Node* Topmost(Vector2 place)
{
    if (const Node* const top = Pointers::Top(place)) return top;
    const Ptr<Camera> camera = Camera::Main();
    const Collider* const hit = camera ? Physics2D::At(camera->ScreenToPlane(place)) : nullptr;
    return hit ? &hit->GetNode() : nullptr;
}

static Task<StepReport> Tap(std::string path)
{
    const Node* const node = FindActive(path);
    if (!node) co_return StepReport{StepResult::Fail, "FailToFindSceneObject"};
    const Vector2 place = OnScreen(*node);
    const Node* const top = Topmost(place);
    // A hit on a child still counts, such as the label on a button.
    if (!top || !top->IsBelow(*node)) co_return StepReport{StepResult::Fail, "something lies over it"}; // which would be tapped instead
    // The frames between press and release let the game see them as two separate events, and the
    // two after the release give it time to react before the next step.
    Input::Press(place);
    co_await Frame.Frames(2); // whatever is cancelled, the finger leaves the glass
    Input::Release(place);
    co_await Frame.Frames(2);
    co_return StepReport{StepResult::Pass, ""};
}

// The delay runs from the end of the step before. The function's name is checked before the call,
// so that the report can tell an unknown name from one that yields no task.
Task<StepReport> TestRecordPlayer::Execute(TestRecordStep step, Cancellation::Token token)
{
    double due = Frame.Time + step.second;
    co_await Frame.Until([&]
    {
        // Loading pushes the due time ahead: with a delay of 1.5, and loading that ends at 10, the
        // step comes at 11.5.
        if (SwitchSceneManager::OnLoading) due = Frame.Time + step.second; // which takes as long as the machine is busy
        return Frame.Time >= due;
    }, token);
    if (step.Type() == StepType::Click) co_return co_await Tap(step.objectPath).OrThrow();
    if (step.preDesignedFunc.empty()) co_return StepReport{StepResult::Fail, "FailInvalidStep"};
    if (!CommonTestHelper::Steps.Has(step.preDesignedFunc)) co_return StepReport{StepResult::Fail, "FailToFindPreDesignedFunc"};
    const std::optional<Task<StepReport>> running = CommonTestHelper::Steps.Call(step.preDesignedFunc);
    if (!running) co_return StepReport{StepResult::Fail, "FailInvalidFunc"};
    // Abort has to get through even if the function itself knows nothing of the token.
    co_return co_await OrCancelled(*running, token).OrThrow();
}

// Plays one record at a time. A call during a run returns Aborted without raising any event, and a
// record without steps passes. The record is taken by value, because it must outlive the caller
// while the steps are awaited.
Task<TestReport> TestRecordPlayer::Play(TestRecord record)
{
    TestReport report{.testName = record.testName, .description = record.testDescription, .result = TestResult::Aborted};
    if (isPlaying) co_return report;
    isPlaying = true;
    // An earlier Abort has used up the old token; without a new one this run would be cancelled
    // from the start.
    run.Renew();
    const Cancellation::Token token = run.GetToken();
    Q7NLogger::Log("### Start Playing");
    OnStart();
    report.result = TestResult::Pass;
    for (const TestRecordStep& step : record.steps)
    {
        report.stepReports.push_back({StepResult::Execute, step.ToString()});
        Q7NLogger::Log("### Play Step >> path:{}, func:{}", step.objectPath, step.preDesignedFunc);
        StepReport done = co_await Execute(step, token); // one that breaks off has failed
        // Cancelling outweighs the outcome of the step, even if it still passed, so that an
        // aborted run is not reported as failed or passed.
        if (token.IsCancelled()) done = {StepResult::Aborted, ""};
        report.stepReports.push_back(done);
        OnExecuteStep(step, done);
        if (done.result == StepResult::Pass) continue;
        report.result = token.IsCancelled() ? TestResult::Aborted : TestResult::Fail;
        break;
    }
    // Cleared before OnEnd, so that a listener can start the next record at once.
    isPlaying = false;
    Q7NLogger::Log("### End Playing, Result: {0}", NameOf(report.result));
    OnEnd(report.result);
    co_return report;
}

// Only asks for the end: OnAbort is raised here, while Play notices the cancelled token, finishes
// the report and raises OnEnd.
void TestRecordPlayer::Abort()
{
    if (!isPlaying) return;
    Q7NLogger::Log("### Abort Playing");
    OnAbort();
    run.Cancel();
}

// ---- the writer

TestRecordWriter& TestRecordWriter::CreateOne()
{
    const Ref<Node> node = Node::Create("TestRecordWriter");
    // Kept across scene changes, because a recording usually leads through several pages.
    Scenes::Keep(*node);
    return node->Add<TestRecordWriter>();
}

void TestRecordWriter::Start()
{
    // A second start during a recording is ignored, so the steps so far survive.
    if (std::exchange(isRecording, true)) return;
    steps.clear();
    pressed.clear();
    RenewLastInputTime();
    Q7NLogger::Log("### Start Recording");
    OnStartRecording();
}

// Hands out a copy and keeps the steps, which WaitUntilTestEnd still returns afterwards. A second
// call gets an empty list.
std::vector<TestRecordStep> TestRecordWriter::Stop()
{
    if (!std::exchange(isRecording, false)) return {};
    Q7NLogger::Log("### End Recording");
    OnEndRecording();
    return steps;
}

Task<std::vector<TestRecordStep>> TestRecordWriter::WaitUntilTestEnd()
{
    co_await Frame.Until([this] { return !isRecording; });
    co_return steps;
}

void TestRecordWriter::RenewLastInputTime() { lastInput = Frame.RealTime; }

void TestRecordWriter::Add(std::string path, std::string function)
{
    if (!isRecording) return;
    Q7NLogger::Log("### {} {}", path.empty() ? "Record" : "Click", path.empty() ? function : path);
    // The delay is the time since the step before, or since Start for the first one. Started at
    // 10, with clicks that end at 12.5 and 13, the steps get 2.5 and 0.5.
    steps.push_back({float(Frame.RealTime - std::exchange(lastInput, Frame.RealTime)), std::move(path), std::move(function)});
    OnRecord(TestRecordStep(steps.back())); // a listener may stop the recording
}

// Follows the first finger only. The path is taken when it goes down and recorded when it lifts,
// wherever that is, so a drag becomes a click on the place where it began.
void TestRecordWriter::OnUpdate()
{
    if (!isRecording || Input::Touches().empty()) return;
    const Touch& touch = Input::Touches().front();
    if (touch.phase == Touch::Phase::Began) // by its end the screen may be another one
    {
        const Node* top = Topmost(touch.position);
        if (top && top->GetAbove<FennixObject>()) top = nullptr; // the makers' panel is no part of what is tested
        const Control* const control = top ? top->GetAbove<Control>() : nullptr;
        // A touch on a label or picture is recorded as the control around it. Outside controls
        // only a node with its own collider counts; anything else leaves the path empty, and
        // nothing is recorded.
        pressed = control ? control->GetNode().Path() : top && top->Get<Collider>() ? top->Path() : "";
    }
    if (touch.phase == Touch::Phase::Ended && !pressed.empty()) Add(std::exchange(pressed, {}), {});
}

// ---- in the makers' panel

static TestRecordPlayer& ThePlayer()
{
    // One player for all the panel's buttons, so that Stop and the visible rows refer to the same
    // run. It is not destroyed at exit, where other statics may already be gone.
    [[clang::no_destroy]] static const Ref<TestRecordPlayer> player = New<TestRecordPlayer>();
    return *player;
}

static Task<> PlayAndReport(TestRecord record)
{
    // The open panel would lie over the nodes, and the taps would fail.
    FennixManager::CloseFennix();
    const TestReport report = co_await ThePlayer().Play(std::move(record));
    Q7NLogger::Log(report.ToString());
}

/// Up to the first whose file is damaged, which the log names.
static std::vector<PanelButton> Plays()
{
    std::vector<PanelButton> plays;
    Guard([&]
    {
        // Each button holds its record as read now; a file changed later shows only when the list
        // is built again.
        for (const std::string& name : TestRecord::Names())
            plays.push_back({name, [record = TestRecord::Named(name)] { PlayAndReport(record).Start(); }});
    });
    return plays;
}

/// What the next record is called, and what it tests. Without a name it has its file's.
static std::string newName, newDescription;

/// Beside those that were kept before.
static void KeepRecord(TestRecordWriter& writer)
{
    const std::filesystem::path folder = Folders::Works() / recordFolder;
    std::filesystem::create_directories(folder);
    const auto named = [&](const std::string& name) { return folder / (name + std::string(recordEnding)); };
    std::string name = "new1";
    // Takes the first free number, gaps included: with new1 and new3 there, the record becomes
    // new2.
    for (int number = 2; std::filesystem::exists(named(name)); ++number) name = fmt::format("new{}", number);
    const std::filesystem::path file = named(name);
    // Stop ends the recording here and yields its steps. The typed name and description are
    // emptied as they are used, so that the next record does not inherit them.
    WriteFile(file, WriteJson(ToJson(TestRecord{newName.empty() ? name : std::exchange(newName, {}), std::exchange(newDescription, {}),
                                                writer.Stop()})));
    MessageBoxAnim::ShowText(file.string(), 4000, 1);
}

static const ListEntry recorder(CheatElements::All, CheatGroup::TestRecorder, []
{
    // Weak, because the node owns the writer. The buttons that use it without a check are in rows
    // shown only while isRecording holds, which tests the pointer first.
    static Weak<TestRecordWriter> writer;
    const auto isRecording = [] { return writer && writer->IsRecording(); };
    std::vector<PanelButton> functions;
    for (const std::string& name : CommonTestHelper::Steps.Places())
        functions.push_back({name, [name] { writer->RecordPreDesignedFunc(name); }});
    return std::vector{
        PanelRow::Heading("Play"),
        PanelRow::Buttons(Plays()).While([] { return !ThePlayer().IsPlaying(); }),
        PanelRow::Buttons({{"Stop", [] { ThePlayer().Abort(); }}}).While([] { return ThePlayer().IsPlaying(); }),
        PanelRow::Heading("Record"),
        PanelRow::Buttons({{"Start",
                            []
    {
        FennixManager::CloseFennix();
        if (!writer) writer = &TestRecordWriter::CreateOne();
        writer->Start();
    }}}).While([=] { return !isRecording(); }),
        PanelRow::Buttons(std::move(functions)).While(isRecording),
        PanelRow::Buttons({{"End, and keep it", [] { KeepRecord(*writer); }}}).While(isRecording),
        PanelRow::Text("Its name", PanelValue<std::string>::Of(newName)),
        PanelRow::Text("What it tests", PanelValue<std::string>::Of(newDescription)),
    };
});

}
