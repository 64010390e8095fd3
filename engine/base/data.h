// Our authoring text: JSON with optional commas and quotes, comments, dotted keys and "name { changes }".
#pragma once
#include <cstdint>
#include <initializer_list>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct Data {
    enum Kind : uint8_t { None, Word, Text, List, Record, Unread } kind = None;
    uint16_t file = 0;                                     // the number of the source file, which Place() translates
    int line = 0;
    std::string text;                                      // the word or text itself; for a record, the name before its braces
    std::vector<std::pair<std::string, Data>> items;       // entries in the order of the file. In a list their keys are empty

    Data();                                                // defined in the .cpp, as Clang needs a complete Data for it
    const Data* Find(std::string_view key) const;
    bool Number(float& to) const;                          // returns false if this isn't a number
    bool Numbers(std::span<float> to, size_t least) const; // reads a list of `least` to `to.size()` numbers
    // Puts changes over this: records merge, everything else is replaced, "none" removes an entry.
    void Overlay(const Data& changes);
    void Read();                                           // parses what ParseEntries left unread; throws DataError
    void ReadEntries();                                    // parses one level of it, and leaves the entries below unread
    std::string Place() const;                             // where this was written: "assets/pickups.txt:12"
};

struct DataError : std::runtime_error { using runtime_error::runtime_error; };

Data ParseData(std::string_view text, const std::string& fileName);   // throws DataError with file and line
Data ParseEntries(std::string_view text, const std::string& fileName);   // leaves the entries Unread, as many may never be used
bool ParseNumber(const std::string& text, double& to);    // returns false if the text isn't a finite number
std::string TextOf(std::initializer_list<float> numbers); // "[1 2.5]", which reads back to the same numbers
