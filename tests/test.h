// TEST("a rule of the game") { CHECK(a == b); }      A failed check is reported and the test goes on.
// NATIVE_TEST is for what needs threads, graphics or more of the system than "./phone --unit-tests" has.
#pragma once
#include <sstream>
#include <string>

struct TestCase {
    TestCase(const char* file, const char* name, void (*run)());
    const char* file;
    const char* name;
    void (*run)();
    TestCase* next;
};
void CheckFailed(const char* file, int line, const std::string& what);

template <class T> std::string Shown(const T& value) {
    if constexpr (requires(std::ostringstream& s) { s << value; }) { std::ostringstream s; s << value; return s.str(); }
    else return "?";
}
template <class A, class B> void CheckEqual(const char* file, int line, const char* text, const A& found, const B& expected) {
    if (!(found == expected)) CheckFailed(file, line, std::string(text) + " is " + Shown(found) + ", expected " + Shown(expected));
}

#define TEST_JOIN2(a, b) a##b
#define TEST_JOIN(a, b) TEST_JOIN2(a, b)
#define TEST(NAME) TEST_AS(NAME, TEST_JOIN(testAt, __COUNTER__))
#define TEST_AS(NAME, ID) namespace { struct ID { static void Run(); }; TestCase TEST_JOIN(ID, Case)(__FILE__, NAME, ID::Run); } void ID::Run()
#ifdef __EMSCRIPTEN__
#define NATIVE_TEST(NAME) static void TEST_JOIN(leftOut, __COUNTER__)()
#else
#define NATIVE_TEST TEST
#endif
#define FAIL(WHAT) CheckFailed(__FILE__, __LINE__, WHAT)   // for a check that says in its own words what is wrong, and with what
#define CHECK(CONDITION) do { if (!(CONDITION)) FAIL(#CONDITION); } while (0)
#define CHECK_EQUAL(FOUND, EXPECTED) CheckEqual(__FILE__, __LINE__, #FOUND, FOUND, EXPECTED)
#define CHECK_NEAR(FOUND, EXPECTED, SLACK) do { double f_ = (FOUND), e_ = (EXPECTED); if (!(f_ >= e_ - (SLACK) && f_ <= e_ + (SLACK))) \
    FAIL(std::string(#FOUND) + " is " + Shown(f_) + ", expected " + Shown(e_)); } while (0)
