// Runs handlers and hooks: an exception is reported once per place, and the caller goes on.
#pragma once
#include <exception>

void ReportFault(const char* place, const std::exception* fault);   // `place` may be a mangled type name

template <class Do> bool Guard(const char* place, Do&& work) {
    try { work(); return true; }
    catch (const std::exception& e) { ReportFault(place, &e); }
    catch (...) { ReportFault(place, nullptr); }
    return false;
}
