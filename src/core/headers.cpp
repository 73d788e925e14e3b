#include "core/headers.h"
