/*
 * Dresses a burst effect from one row of its table and plays its pieces. Create makes the effect
 * and applies the row; SetParticle can do so again on an effect in use, because Burst clears the
 * old pieces before it plays.
 */
#include "game/views/pieces/CrashEffectHandler.h"

#include "game/Prelude.h"

namespace Custom
{

REGISTER(CrashEffectHandler)

Ptr<EffectHandler> CrashEffectHandler::Create(std::string_view effectName, int row, Position position, Ptr<Node> parent)
{
    const Ptr<EffectHandler> effect = CreateEffect(effectName, parent, position);
    // An effect without this handler is returned as its template has it, and the row is ignored.
    if (auto* crash = dynamic_cast<CrashEffectHandler*>(effect.Get())) crash->SetParticle(row);
    return effect;
}

void CrashEffectHandler::SetParticle(int row, bool activePiece)
{
    // The row is checked before anything is touched, so a wrong one leaves the last look in place.
    if (row < 0 || size_t(row) >= particleDatas.size())
    {
        Q7NLogger::LogError("index out of range : {0}", row);
        return;
    }
    const ParticleData& data = particleDatas[size_t(row)];
    pieceParticle->GetNode().SetActive(activePiece);
    if (piece2Particle) piece2Particle->GetNode().SetActive(activePiece);
    if (activePiece) SetPieces(data);
    if (glowParticle) glowParticle->SetColor(data.glowStartColor);
    if (ringParticle) ringParticle->SetColor(data.ringStartColor);
    if (flareParticle) flareParticle->SetColor(data.flareStartColor);
    if (cherryParticle) cherryParticle->GetNode().SetActive(data.hasCherry);
}

static void Burst(Particles& pieces, const std::vector<Ref<Sprite>>& sprites, Vector2 rotation)
{
    pieces.SetSprites(sprites);
    if (rotation != Vector2()) pieces.SetAngle(rotation);
    pieces.Clear(); // those of its last use are in the air already
    pieces.Play();
}

void CrashEffectHandler::SetPieces(const ParticleData& data)
{
    // For these pairs y alone decides: with y at 0 the template's value stays, whatever x is.
    if (data.pieceStartLifetime.y > 0) pieceParticle->SetLife(data.pieceStartLifetime);
    if (data.pieceStartSpeed.y > 0) pieceParticle->SetSpeed(data.pieceStartSpeed);
    if (data.pieceStartSize.y > 0) pieceParticle->SetSize(data.pieceStartSize);
    // The radius becomes the full width and height: 1.5 gives an area of 3 by 3.
    if (data.pieceShapeRadius > 0) pieceParticle->SetArea(Vector2(2, 2) * data.pieceShapeRadius);
    Burst(*pieceParticle, data.pieceSprites, data.pieceStartRotation);
    if (piece2Particle) Burst(*piece2Particle, data.pieceSprites, data.piece2StartRotation);
}

}
