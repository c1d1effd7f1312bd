// Adds shots, and their smoke and fire, to the mine. Menus have no mine: there they are added to the root of
// the tree.
#pragma once

class Node;

struct Battlefield {
    static void add(Node* shot);
    static void addEffect(Node* effect);  // drawn in front of everything in the world
    static void addNextFrame(Node* shot); // for code that may not add nodes now
    static Node& effects();               // the parent of effects
};
