// A sprite as it is.
void main() {
    gl_FragColor = texture2D(picture, spot) * color;
}
