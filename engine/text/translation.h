// The text of a key in the player's language. It is looked up again after the language has changed.
#pragma once
#include <string>

class Translation {
public:
    // The game sets `LookUp`, and increments `language` whenever the texts change.
    static inline std::string (*LookUp)(const std::string& key) = nullptr;
    static inline int language = 0;

    const std::string& Of(const std::string& key) const {
        if (_language != language || _key != key) {
            _language = language;
            _key = key;
            _text = LookUp ? LookUp(key) : key;
        }
        return _text;
    }
private:
    mutable std::string _text, _key;
    mutable int _language = -1;
};
