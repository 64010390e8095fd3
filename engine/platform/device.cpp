#include "engine/platform/device.h"
#include <GLES3/gl3.h>
#include <SDL_cpuinfo.h>
#include <SDL_locale.h>
#include <SDL_platform.h>
#include <SDL_stdinc.h>
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

static Network NetworkOfComputer() {                      // tests for a route to other networks; nothing is sent
    sockaddr_in far{};
    far.sin_family = AF_INET;
    far.sin_port = htons(9);
    inet_pton(AF_INET, "192.0.2.1", &far.sin_addr);       // reserved for documentation
    int end = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    bool found = end >= 0 && connect(end, reinterpret_cast<sockaddr*>(&far), sizeof far) == 0;
    if (end >= 0) close(end);
    return found ? Network::Local : Network::None;
}

void Device::Ask() {
    SDL_Locale* languages = SDL_GetPreferredLocales();    // the preferred one first
    language = languages && languages->language ? languages->language : "";
    SDL_free(languages);
    system = SDL_GetPlatform();
    isPhone = system == "Android" || system == "iOS";
    memory = SDL_GetSystemRAM();
    processors = SDL_GetCPUCount();

    auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    graphicsName = name ? name : "";
    graphicsMemory = memory / 2;
    int major = 3, minor = 0;
    glGetIntegerv(GL_MAJOR_VERSION, &major);
    glGetIntegerv(GL_MINOR_VERSION, &minor);
    int version = major * 10 + minor;
    shaderLevel = version >= 32 ? 50 : version == 31 ? 45 : 35;
    computeShaders = version >= 31;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &maxTextureSize);
    CurrentNetwork = NetworkOfComputer;
}
