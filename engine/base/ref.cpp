#include "engine/base/ref.h"
#include "engine/base/text.h"
#include <algorithm>
#include <cstdlib>
#include <utility>
#include <vector>

namespace {
uint32_t capacity = 0, used = 1;                          // slot 0 stays free for empty handles
std::vector<uint32_t>& FreeSlots() { static auto* v = new std::vector<uint32_t>; return *v; }   // the list outlives every static thing

struct Block { Block* next; };
#ifdef __SANITIZE_ADDRESS__
constexpr size_t Step = 32, Sizes = 1;                    // memory isn't recycled here: the sanitizer has to see each allocation
#else
constexpr size_t Step = 32, Sizes = 128;                  // blocks of 32, 64 .. 4064 bytes
#endif
constexpr size_t TakenAtOnce = 4096;                      // bytes requested from the system at a time
Block* freeBlocks[Sizes];
}

#ifdef __SANITIZE_ADDRESS__
extern "C" const char* __asan_default_options() { return "detect_leaks=0"; }   // assets live as long as the process
#endif

Thing::Thing() {
    auto& free = FreeSlots();
    if (!free.empty()) { _slot = free.back(); free.pop_back(); }
    else {
        if (used >= capacity) {
            capacity = capacity ? capacity * 2 : 4096;
            HandleTable::entries = static_cast<HandleTable::Entry*>(std::realloc(HandleTable::entries, capacity * sizeof(HandleTable::Entry)));
        }
        _slot = used++;
        HandleTable::entries[_slot] = {0, 0};
    }
    auto& e = HandleTable::entries[_slot];
    e.doomed = 0;
    if (++e.generation == 0) e.generation = 1;
    _generation = e.generation;
}

Thing::~Thing() {
    HandleTable::entries[_slot].generation++;             // every handle to it is empty from here on
    HandleTable::entries[_slot].doomed = 0;
    FreeSlots().push_back(_slot);
}

void* Thing::operator new(size_t size) { return TakeMemory(size); }
void Thing::operator delete(void* memory, size_t size) { GiveMemory(memory, size); }

void* TakeMemory(size_t size) {
    size_t index = (size + Step - 1) / Step;
    if (index >= Sizes) return ::operator new(size);
    if (!freeBlocks[index]) {
        size_t each = std::max(index, size_t(1)) * Step, count = std::max(TakenAtOnce / each, size_t(1));
        auto* memory = static_cast<char*>(::operator new(count * each));
        while (count > 0) GiveMemory(memory + --count * each, size);
    }
    return std::exchange(freeBlocks[index], freeBlocks[index]->next);
}

void GiveMemory(void* memory, size_t size) {
    if (!memory) return;                                  // `delete` may pass on a null pointer, as Clang does where code is to be small
    size_t index = (size + Step - 1) / Step;
    if (index >= Sizes) return ::operator delete(memory);
    auto* b = static_cast<Block*>(memory);
    b->next = freeBlocks[index];
    freeBlocks[index] = b;
}

EmptyRef::EmptyRef(const char* type) : std::runtime_error("a call through an empty reference to " + TypeName(type)) {}
