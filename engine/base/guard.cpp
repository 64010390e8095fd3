#include "engine/base/guard.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

void ReportFault(const char* place, const std::exception* fault) {
    LogErrorOnce(TypeName(place), fault ? fault->what() : "an unknown failure");
}
