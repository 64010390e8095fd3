// Owns the content of the game and hands it to the managers that need it.
#pragma once
#include "engine/scene/component.h"

class GameContentCatalogSO;

class GameManager : public Component {
public:
    static inline Ref<GameManager> Instance;
    static const GameContentCatalogSO& Content();         // an empty one where there is none, as in a test

    GameContentCatalogSO* ContentCatalog() const { return contentCatalog.get(); }
    void InitializeFromCatalog();                         // called by Awake: the managers are created before it
    void NewGame();                                       // resets the player's wallet

    int startingGold = 0, startingGems = 0;               // of a new game
    Ref<GameContentCatalogSO> contentCatalog;

    void Awake() override;
    void Describe(Fields& f);
};
