#include "game/core/SystemLanguage.h"
#include "engine/platform/device.h"

SystemLanguage PhoneLanguage() {
    using L = SystemLanguage;
    static constexpr std::pair<const char*, L> Codes[] = {
        {"af", L::Afrikaans}, {"ar", L::Arabic}, {"eu", L::Basque}, {"be", L::Belarusian}, {"bg", L::Bulgarian}, {"ca", L::Catalan},
        {"zh", L::Chinese}, {"cs", L::Czech}, {"da", L::Danish}, {"nl", L::Dutch}, {"en", L::English}, {"et", L::Estonian}, {"fo", L::Faroese},
        {"fi", L::Finnish}, {"fr", L::French}, {"de", L::German}, {"el", L::Greek}, {"he", L::Hebrew}, {"hu", L::Hungarian}, {"is", L::Icelandic},
        {"id", L::Indonesian}, {"it", L::Italian}, {"ja", L::Japanese}, {"ko", L::Korean}, {"lv", L::Latvian}, {"lt", L::Lithuanian},
        {"no", L::Norwegian}, {"nb", L::Norwegian}, {"nn", L::Norwegian}, {"pl", L::Polish}, {"pt", L::Portuguese}, {"ro", L::Romanian},
        {"ru", L::Russian}, {"sr", L::SerboCroatian}, {"hr", L::SerboCroatian}, {"sk", L::Slovak}, {"sl", L::Slovenian}, {"es", L::Spanish},
        {"sv", L::Swedish}, {"th", L::Thai}, {"tr", L::Turkish}, {"uk", L::Ukrainian}, {"vi", L::Vietnamese}, {"hi", L::Hindi}};
    for (auto& [code, language] : Codes) if (Device::language == code) return language;
    return L::Unknown;
}
