#pragma once

namespace playground {

void registerClasses();

}  // namespace playground
