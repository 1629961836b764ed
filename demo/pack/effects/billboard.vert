// Flies over the screen, whichever way its effect is turned.
void main() {
    float part = age(), seconds = part * mix(life.x, life.y, random.x) / 1000.0;
    vec4 at = modelView * vec4(posAdder + (random.zwx - 0.5) * area, 1.0);
    at.xy += (flown(seconds) + cornerOf(part, seconds)) * length(modelView[0].xyz);
    show(at, part);
}
