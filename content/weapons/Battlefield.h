// Where the shots of a weapon fly, and where they leave their smoke and fire. In a menu there is no mine to take
// them, so they stay beside everything else.
#pragma once

class Node;

struct Battlefield {
    static void add(Node* shot);
    static void addEffect(Node* effect);  // over all that stands in the world
    static void addNextFrame(Node* shot); // from where nothing may be added
    static Node& effects();               // what holds them
};
