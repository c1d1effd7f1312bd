/*
 * Joins one player under this machine's peer id, hangs a zoomed camera on its Tarrow so that the
 * view moves along, and connects an input processor to it before the scene is styled.
 */
#include "sandbox/shared/SteeredTrial.h"
#include "content/tarrow/Tarrow.h"
#include "content/tarrow/TarrowInputProcessor.h"
#include "engine/render/Camera.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(SteeredTrial, c) { c.field("zoom", &SteeredTrial::zoom); }

void SteeredTrial::onReady() {
    Super::onReady();
    pilot = join("player1", Network->peerId(), firstPlace());
    pilot->add(make<Camera>())->setZoom({zoom, zoom});
    TarrowInputProcessor::makeFor(pilot)->integrate(this);
    Style->init(this);
}
