// Gives the precompiled header an object file of its own.
