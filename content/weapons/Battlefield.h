// The parent nodes for shots and for their smoke and fire. In menus, where there is no mine, they have
// another parent.
#pragma once

class Node;

struct Battlefield {
    static void add(Node* shot);
    static void addEffect(Node* effect);  // drawn in front of everything in the world
    static void addNextFrame(Node* shot); // for code that may not add nodes now
    static Node& effects();               // the parent of effects
};
