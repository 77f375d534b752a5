#pragma once

#include "match3/view/GameView.h"
#include "match3/view/TileView.h"
#include "tools/editor/BoardWidgets.h"
#include "tools/editor/EditInspector.h"
#include "tools/editor/EditTool.h"

namespace Custom
{

class BoardStep;
class EditGameViewCopyAndPasteHandler;

/// The board that is edited, and what the pointer and the keys do to it. The left button paints with the palette's mark, the right one
/// erases what lies on the same layer; each tile on the way is a step that can be taken back.
///
/// What a piece has beside its kind is turned by the wheel, or by Left and Right, while a letter is held: EditInput.cpp has the letters.
class EditGameView final : public View::GameView<IEditGameView>
{
    DESCRIBE(EditGameView, Component, board, cameraParent, tileParent, miniMapCanvas, LayerUp, LayerDown, ShowCoordinate, ShowPiecePopup,
             SetActiveOrDeActiveIndexText, ClearThisTile)

public:
    void Initialize(EditInspector& inspector, EditTool& tool);
    EditGameController& Controller() const { return editInspector->Controller(); }
    bool HasController() const { return bool(editInspector); }
    EditTool& Palette() const { return *editTool; }

    /// A step that can be taken back. Whatever it does to the board, the level counts as changed. It names tiles by their place: done
    /// again, it may find another board.
    Ref<BoardStep> Do(std::function<void()> change);
    Ref<BoardStep> DoTo(const Tile& tile, std::function<void(Tile&)> change);

    // ---- tiles
    Ptr<View::TileView> GetTileView(const Tile& tile) const;
    const std::vector<Weak<View::TileView>>& TileViewList() const { return tileViewList; }
    Vector3 GetTilePosition(float x, float y) const; // below the parent of the tiles
    Ptr<Tile> TileAt(Vector2 screen) const; // null off the part of the board that is seen
    Ptr<Tile> PressedTile(const Touch& touch) const; // with which this touch begins, now

    // ---- what the controller reports
    void OnLoadStarted() override;
    void OnLoadCompleted() override;
    void OnCreateTile(Tile& tile) override;
    void OnUpdateTile(Tile& tile) override;
    void OnCreateEntity(Tile& tile, Entity& entity) override;
    void OnUpdateEntity(Tile& tile, Entity& entity) override;
    Task<> OnDestroyEntity(Tile& tile, Entity& entity, bool ignoreEffect) override;
    void OnAddEntity(Tile& origin, Tile& extra, Entity& entity) override;
    void OnUpdateCamera(Ptr<CameraGlobalSetting> cameraGlobalSetting) override;

    // ---- hot keys. Those with the arrows and C rest while tiles are selected
    void LayerUp(); // hides the topmost layer that is seen
    void LayerDown();
    void ShowCoordinate();
    Task<> ShowPiecePopup();
    void SetActiveOrDeActiveIndexText();
    void ClearThisTile();

    /// While this letter is held, a turn of the wheel also reaches what stands on this layer.
    void AddWheelKeyCodeCombinations(Key letter, Layer layer);

    void AddMissions(); // one by chance, in the first slot that is free

protected:
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    // ---- layers
    void CalculateLayers();
    void ShowUpTo(Layer layer);
    void UpdateAllEntities();

    void ShowIndex(const View::TileView& view) const;

    // ---- the part that is seen
    void UpdateMiniMapArea();

    // ---- input: EditInput.cpp
    void CheckMouse();
    void Paint(Tile& tile, const Ref<Entity>& entity, bool erases);
    void FinishStroke();
    void InitializeWheelKeyCodeCombinations();
    void CheckWheelKeyCodeCombinations();
    static int GetWheelScrollAmount();

    Weak<ActiveKeyScrollRect> board;
    Weak<Node> tileParent, cameraParent;
    Weak<MiniMapCanvas> miniMapCanvas;

    Weak<EditInspector> editInspector;
    Weak<EditTool> editTool;
    std::vector<Weak<View::TileView>> tileViewList; // by the tiles' index
    std::vector<Weak<CameraView>> cameraList;
    std::set<Layer> layers; // those on which something stands
    Layer visibleMaxLayer = Layer::END;
    bool indexTextIsOn = true;

    struct InputData
    {
        Weak<Tile> clickedTile;
        Weak<Entity> selectedEntity;
        bool erases;
        bool Is(const Tile& tile, const Entity& entity, bool erased) const
        {
            return clickedTile.IfAlive() == &tile && selectedEntity.IfAlive() == &entity && erases == erased;
        }
    };
    std::map<Key, std::vector<Layer>> wheelKeyCodeCombinations; // layers in this order
    std::optional<InputData> cachedInputData; // the last edit, which is not done twice in a row unless it was taken back
    int strokeButton = 0; // of the mouse, while it paints
    Vector2 strokeEnd;
    Ref<BoardStep> strokeStep; // the last one
    std::vector<Weak<Tile>> draggedTileList;
    Ref<Tile> loose; // stands for the place of what lies in the palette
};

}
