#pragma once

#include "match3/model/LevelUtility.h"
#include "tools/editor/BoardStep.h"

namespace Custom
{

/// Another size of the board, which can be taken back. Each way loads another board into the controller, which stays, and with it all who
/// know it. What does not lie on the board stays as it is by then. So does what the wheel, the pieces' popups and the cameras' tab have
/// changed meanwhile, for they leave no step of their own.
class SizeStep final : public Q7NModule::Kestrune::ICommand
{
public:
    /// Null when the board is too small or too large for it by now: then it stays.
    using Resize = std::function<Ref<EditGameController>(LevelUtility::Origins&)>;

    /// `changed` is told each time that the board is another one.
    SizeStep(EditGameController& controller, Resize resize, std::function<void()> changed);

    void Redo() override;
    void Undo() override;

private:
    Ref<EditGameController> Read(const std::string& text) const;
    void KeepNewCells(EditGameController& board) const;
    void KeepChanges(EditGameController& board) const;
    void KeepCameras(EditGameController& board, int toTheRight, int upwards) const;
    void Load(EditGameController& board);

    const Ref<EditGameController> controller;
    const Resize resize;
    const std::function<void()> changed;
    std::string former, later; // the levels on both sides, as they were left; the first is empty while nothing is to be taken back
    LevelUtility::Origins origins; // the later board's
    int right = 0, up = 0; // so far the former board's cells have moved
    BoardPrints prints; // of the board that was loaded last
};

}
