#include "engine/platform/locale.h"
#include <SDL_locale.h>
#include <SDL_stdinc.h>

std::string PreferredLanguageCode() {
    SDL_Locale* all = SDL_GetPreferredLocales();
    std::string code = all && all->language ? all->language : "";
    SDL_free(all);
    return code;
}
