#pragma once

namespace TorqStage::UI {

// Names the scopes and binders, so that templates can use them.
void registerUIClasses();

}  // namespace TorqStage::UI
