#include "tests/playtest/pool.h"
#include <cstdio>
#include <cstdlib>
#include <map>
#include <new>
#include <sched.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
size_t Processors() {
    cpu_set_t usable;                                     // `taskset` limits these processors
    return sched_getaffinity(0, sizeof usable, &usable) == 0 ? size_t(CPU_COUNT(&usable)) : 1;
}

void Show(std::FILE* output) {
    std::rewind(output);
    for (int c; (c = std::fgetc(output)) != EOF;) std::putchar(c);
}
}

void PlayAll(size_t runs, const std::function<bool(size_t)>& play, const std::function<void(size_t, const char*)>& ended) {
    struct Running { size_t run; std::FILE* output; };
    std::map<pid_t, Running> running;
    const size_t processors = Processors();
    for (size_t next = 0; next < runs || !running.empty();) {
        if (next < runs && running.size() < processors) {
            const size_t run = next++;
            std::FILE* output = runs > 1 ? std::tmpfile() : nullptr;
            std::fflush(nullptr);
            const pid_t id = fork();
            if (id == 0) {
                if (output) for (int stream : {STDOUT_FILENO, STDERR_FILENO}) dup2(fileno(output), stream);
                std::exit(play(run) ? EXIT_SUCCESS : EXIT_FAILURE);
            }
            if (id > 0) { running[id] = {run, output}; continue; }
            if (output) std::fclose(output);
            ended(run, "couldn't be started");
            continue;
        }
        int status = 0;
        const auto [run, output] = running.extract(wait(&status)).mapped();
        if (output && status != 0) Show(output);
        if (output) std::fclose(output);
        ended(run, status == 0 ? nullptr : WIFSIGNALED(status) ? "crashed" : "failed");
    }
}

void* SharedMemory(size_t bytes) {
    void* memory = mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (memory == MAP_FAILED) throw std::bad_alloc();
    return memory;
}
