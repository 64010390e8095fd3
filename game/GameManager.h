// Owns the content of the game and hands it to the managers that need it.
#pragma once
#include "engine/scene/component.h"

class GameContentCatalogSO;

class GameManager : public Component {
public:
    static inline Ref<GameManager> Instance;
    static const GameContentCatalogSO& Content();         // the catalogue is empty where there is none, as in a test

    GameContentCatalogSO* ContentCatalog() const { return contentCatalog.get(); }
    void InitializeFromCatalog();                         // Awake calls this, as the managers are created before it
    void NewGame();                                       // resets the player's wallet

    int startingGold = 0, startingGems = 0;               // what the player owns in a new game
    Ref<GameContentCatalogSO> contentCatalog;

    void Awake() override;
    void Describe(Fields& f);
};
